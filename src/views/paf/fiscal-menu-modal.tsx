import {
  type FiscalMenuModal,
  SCREEN_EXTERNAL_REQUESTS_REGISTERED,
  SCREEN_IDENTIFIED_SALES,
  SCREEN_PAF_NFCE_RECORDS,
} from "../../fiscal/FiscalMenuModal";
import { Screen } from "../../widgets/Screen";

export default function FiscalMenu({ ctrl }: { ctrl: FiscalMenuModal }) {
  const entries = {
    "Identificação do PAF-NFC-e": () => ctrl.openPafNfceIdentification(),
    "Registros do PAF-NFC-e": () => ctrl.openNestedModal(SCREEN_PAF_NFCE_RECORDS),
    "Saídas Identificadas pelo CPF/CNPJ": () => ctrl.openNestedModal(SCREEN_IDENTIFIED_SALES),
    "Requisições Externas Registradas": () => ctrl.openNestedModal(SCREEN_EXTERNAL_REQUESTS_REGISTERED),
    "Controle dos DAV": () => ctrl.generateControlDav(),
  };
  return (
    <Screen
      title="Menu Fiscal"
      onClose={() => ctrl.close()}
      footer={
        <div class="stack">
          <button type="button" onClick={() => ctrl.close()}>
            Fechar
          </button>
        </div>
      }
    >
      <div class="stack">
        {Object.entries(entries).map(([name, open]) => (
          <button key={name} type="button" onClick={open}>
            {name}
          </button>
        ))}
      </div>
    </Screen>
  );
}
