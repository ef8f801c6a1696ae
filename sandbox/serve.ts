import { networkInterfaces } from "node:os";
import { fullShop } from "./fullShop";
import { start } from "./server";

const port = Number(process.env.PORT || 8080);

try {
  const { address, backOffice } = await start(port, fullShop);
  console.log(`\n  Halvix Mobile: ${address}`);
  const networks = Object.values(networkInterfaces()).flatMap((addresses) => addresses ?? []);
  for (const { address: ip, family, internal } of networks)
    if (family === "IPv4" && !internal) console.log(`  No celular, na mesma rede: http://${ip}:${port}`);
  console.log();
  for (const { username, password, name } of backOffice.data.users)
    console.log(`  Entrar como ${username}, senha ${password} (${name})`);
  console.log(`\n  Um terminal novo, ainda sem configuração: ${address}/?terminal=new\n`);
} catch (error) {
  if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE") throw error;
  console.error(`A porta ${port} já está em uso. Escolha outra, por exemplo: PORT=${port + 1} npm start`);
  process.exitCode = 1;
}
