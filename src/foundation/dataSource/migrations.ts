import type { App } from "../../app";
import type { EFTActivation } from "../../eft/readers/terminal";
import { type FileStore, removeIfThere } from "../../platform/files";
import type { BaseConfig } from "../BaseConfig";
import type { RecordFile } from "./RecordFile";

/**
 * Converts a record that earlier versions kept as plain text, first in the device's root folder and later beside the
 * encrypted files.
 */
export async function migratePlainFile(
  app: App,
  files: FileStore,
  folders: { root: string; bin: string },
  oldName: string,
  record: RecordFile<object>,
): Promise<void> {
  const { logService } = app;
  const old = folders.bin + oldName;
  const isFresh = await files.exists(folders.root + oldName);
  if (isFresh) {
    await orFail(files.move(folders.root + oldName, old), `Ocorreu um erro ao mover arquivo ${oldName}`);
    logService.info(`Arquivo ${oldName}  movido com sucesso`);
  } else if (!(await files.exists(old))) {
    return;
  }

  // An old file that could not be deleted after its migration must not bring back old sale numbers.
  if (isFresh || !(await record.exists())) {
    const content = parse(await orFail(files.readText(old), `Arquivo '${oldName}' não pode ser lido!`));
    if (!content) {
      await files.move(old, `${old}.damaged`);
      throw new Error(`Arquivo '${oldName}' não foi carregado!`);
    }
    logService.info(`Iniciando migração do arquivo '${oldName}' para '${record.name}'.`);
    await orFail(
      record.save(() => content),
      `Não foi possível salvar o arquivo criptografado '${record.name}'!`,
    );
    logService.info(`Migração do arquivo '${oldName}' para '${record.name}' concluída com sucesso!`);
  }
  await removeIfThere(files, old).catch((error) =>
    logService.error(`Arquivo '${oldName}' não foi removido.`, error),
  );
}

/** Moves the activation of the card terminal out of the configuration, where earlier versions kept it. */
export async function migrateEftActivation(
  app: App,
  servConfig: RecordFile<BaseConfig>,
  eftActivation: RecordFile<EFTActivation>,
): Promise<void> {
  const { logService, platform } = app;
  const config = await servConfig.readIfThere();
  if (!config) {
    logService.info("Ativação do TEF não será migrada, não existem arquivos de configuração criados");
    return;
  }
  const tef: BaseConfig["tefserver"] | undefined = config.tefserver;
  if (!tef || isEmpty(tef.terminalNumber) || isEmpty(tef.storeNumber) || isEmpty(tef.establishmentCode)) {
    logService.info(
      "Ativação do TEF não será migrada,não existem dados de ativação previamente salvos nas configurações",
    );
    return;
  }
  const { companyNumber, storeNumber, terminalNumber, store } = config;
  const own = { companyNumber, storeNumber, terminalNumber, storeDocument: store?.cnpj ?? "" };
  const activation: EFTActivation = {
    halvixTerminal: own,
    eftTerminal: {
      companyNumber: nonZero(tef.establishmentCode) ?? own.companyNumber,
      storeNumber: nonZero(tef.storeNumber) ?? own.storeNumber,
      terminalNumber: nonZero(tef.terminalNumber) ?? own.terminalNumber,
      storeDocument: nonZero(tef.storeCnpj) ?? own.storeDocument,
    },
    date: platform.clock.now().toISOString(),
    deviceUuid: platform.device.uuid ?? "",
    provider: tef.provider ?? "",
  };
  await eftActivation.save(() => activation);
  delete tef.terminalNumber;
  await servConfig.save(() => config);
  logService.info("Ativação TEF migrada com sucesso");
}

/** Settles as `work` does, but a failure gets this text, which says what was being done. */
async function orFail<T>(work: Promise<T>, text: string): Promise<T> {
  try {
    return await work;
  } catch (cause) {
    throw new Error(text, { cause });
  }
}

function parse(text: string): object | undefined {
  try {
    const record = JSON.parse(text);
    return typeof record === "object" && record ? record : undefined;
  } catch {
    return undefined;
  }
}

function isEmpty(value: unknown): boolean {
  return value === undefined || value === null || value === "";
}

function nonZero<T extends string | number>(value: T | null | undefined): T | undefined {
  return value && Number(value) !== 0 ? value : undefined;
}
