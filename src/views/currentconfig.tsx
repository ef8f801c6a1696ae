import type { DeviceConfiguration } from "../shell/login/DeviceConfiguration";
import { Facts } from "../widgets/Facts";

export default function CurrentConfig({ ctrl }: { ctrl: DeviceConfiguration }) {
  const { companyNumber, storeNumber, terminalNumber, tefserver } = ctrl.config;
  return (
    <>
      <h3>Geral</h3>
      <Facts
        facts={{
          "Código da Empresa": companyNumber || "Indisponível",
          "Número da Loja": storeNumber || "Indisponível",
          Terminal: terminalNumber || "Indisponível",
        }}
      />
      <h3>Servidor TEF</h3>
      <Facts
        facts={{
          "IP / Hostname / URL": tefserver.host || "Indisponível",
          Porta: tefserver.port || "Indisponível",
          "Estabelecimento TEF": tefserver.establishmentCode,
          "Loja TEF": tefserver.storeNumber,
          "Terminal TEF": tefserver.terminalNumber,
        }}
      />
    </>
  );
}
