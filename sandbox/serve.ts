import { fullShop } from "./fullShop";
import { start } from "./server";

const port = Number(process.env.PORT || 8080);

try {
  const { address, backOffice } = await start(port, fullShop);
  console.log(`\n  Halvix Mobile: ${address}\n`);
  for (const { username, password, name } of backOffice.data.users)
    console.log(`  Entrar como ${username}, senha ${password} (${name})`);
  console.log(`\n  Um terminal novo, ainda sem configuração: ${address}/?terminal=new\n`);
} catch (error) {
  if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE") throw error;
  console.error(`A porta ${port} já está em uso. Escolha outra, por exemplo: PORT=${port + 1} npm start`);
  process.exitCode = 1;
}
