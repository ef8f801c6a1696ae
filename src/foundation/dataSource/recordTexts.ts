import type { EFTActivation } from "../../eft/readers/terminal";
import type { BaseConfig } from "../BaseConfig";
import type { ConfigService } from "../ConfigService";
import { toJson } from "../json";
import type { NsuStorage } from "../NSUControll";
import type { RecordFileTexts } from "./RecordFile";

export type SystemData = ConfigService["systemData"];

export const SERV_CONFIG: RecordFileTexts<BaseConfig> = {
  name: "servconfig.dat",
  missing: "O arquivo para serv config não existe.",
  unreadable: "Não foi possivel carregar as informações no arquivo serv config",
  notCreated: "Não foi possivel criar arquivo Serv Config",
  notWritten: "Ocorreu um erro ao gravar as informações no arquivo Serv Config",
  written: () => "Informações salvas no arquivo para o Serv Config",
};

export const SYSTEM_DATA: RecordFileTexts<SystemData> = {
  name: "systemdata.dat",
  missing: "arquivo system data não existe!",
  unreadable: "Não foi possivel carregar as informações no arquivo system data",
  notCreated: "Não foi possivel criar arquivo systemdata",
  notWritten: "Ocorreu um erro ao gravar as informações no arquivo systemdata",
  written: () => "Informações salvas no arquivo para o systemdata",
};

export const NSU_STORAGE: RecordFileTexts<NsuStorage> = {
  name: "nsustorage.dat",
  missing: "O arquivo para NSU não existe!",
  unreadable: "Não foi possível carregar as informações do arquivo NSU",
  notCreated: "Não foi possivel criar o arquivo para NSU.",
  notWritten: "Ocorreu um erro ao gravar as informações no arquivo nsu",
  written: (record) => `Informações salvas no arquivo para o nsu: ${toJson(record)}`,
};

export const EFT_ACTIVATION: RecordFileTexts<EFTActivation> = {
  name: "eftactivation.dat",
  missing: "Ativação do TEF não será carregada, não existem arquivos de ativação criados",
  unreadable: "Não foi possível carregar as informações do arquivo de ativação do TEF",
  notCreated: "Erro ao gravar arquivo 'eftactivation.dat' no diretorio 'Quor/NervaTolmo/bin'.",
  notWritten: "Erro ao gravar arquivo 'eftactivation.dat' no diretorio 'Quor/NervaTolmo/bin'.",
  written: () => "Informações salvas no arquivo de ativação do TEF",
};
