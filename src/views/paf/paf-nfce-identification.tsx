import type { FiscalMenuModal } from "../../fiscal/FiscalMenuModal";
import { APP_NAME_DESC, PAF_VERSION } from "../../foundation/AppFields";
import { Facts } from "../../widgets/Facts";
import { FiscalScreen } from "../../widgets/FiscalScreen";

export default function PafNfceIdentification({ ctrl }: { ctrl: FiscalMenuModal }) {
  const info = ctrl.pafInfo;
  return (
    <FiscalScreen ctrl={ctrl} heading="Identificação do PAF-NFC-e">
      <h3>Empresa Desenvolvedora</h3>
      <Facts
        facts={{
          CNPJ: info.cnpj,
          "Razão Social": info.companyName,
          Endereço: info.address,
          Telefone: info.phone,
          Contato: info.contact,
        }}
      />
      <h3>Identificação do PAF-NFC-e</h3>
      <Facts facts={{ "Nome Comercial do PAF-NFC-e": APP_NAME_DESC, "Versão do PAF-NFC-e": PAF_VERSION }} />
      <h3>Identificação da Arquitetura de Implantação do Sistema de Gestão</h3>
      <Facts
        facts={{
          "Banco de Dados": info.managementSystemStorage,
          Fornecedor: info.managementSystemStorageProvider,
          CNPJ: info.managementSystemStorageProviderCnpj,
        }}
      />
      <h3>Identificação da Arquitetura de Implantação do PAF-NFC-e</h3>
      <Facts
        facts={{
          "Banco de Dados": info.nfceStorage,
          Fornecedor: info.nfceStorageProvider,
          CNPJ: info.nfceStorageStorageProviderCnpj,
        }}
      />
    </FiscalScreen>
  );
}
