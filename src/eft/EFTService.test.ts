import { expect, test } from "vitest";
import { World } from "../../sandbox/world";

test("without a card reader there is nothing to activate or to cancel, and an undo says why it can't be", async () => {
  const { app } = new World("Android");
  const terminal = { companyNumber: 1, storeNumber: 12, terminalNumber: 7, storeDocument: "11222333000181" };
  app.eftService.setActivation({
    halvixTerminal: terminal,
    eftTerminal: terminal,
    date: "2027-03-10T17:00:00.000Z",
    deviceUuid: "0b8f",
    provider: "Quor",
  });
  await app.eftService.activate();
  expect(app.eftService.getActivation()).toBeUndefined();
  await app.eftService.finalizeTransaction();
  await expect(app.eftService.undoTransaction()).rejects.toThrow("Nenhum provedor TEF configurado");
  app.configService.config.tefserver.provider = "Quor";
  await expect(app.eftService.undoTransaction("9")).rejects.toThrow("Provedor TEF não suportado");
});
