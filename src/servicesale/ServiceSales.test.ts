import { expect, test } from "vitest";
import { onHandheld } from "../../sandbox/sale";
import { callsTo } from "../../sandbox/steer";
import type { ServiceOperation } from "../fiscal/NFCeService";

test("services of sales that are given up are undone, also when the device can't read what it has stored before", async () => {
  const world = await onHandheld();
  const keep = (nsu: number) => {
    const sale = { nsu, date: "2027-03-10T14:00:00-03:00", serviceItems: [] } as Partial<ServiceOperation>;
    return world.app.serviceSales.keep(sale as ServiceOperation);
  };
  await keep(6);
  const app = world.restart();
  const { files } = world;
  const readText = files.readText.bind(files);
  files.readText = (path) =>
    path.includes("serviceSales") ? Promise.reject(new Error("I/O")) : readText(path);
  await onHandheld(world);
  for (const nsu of [7, 8]) await keep(nsu);
  await app.serviceSales.undoAbandoned();
  const undone = (await callsTo(world, "/services-integration/undo")).map(({ body }) => body);
  expect(undone).toMatchObject([{ serviceOperation: { nsu: 7 } }, { serviceOperation: { nsu: 8 } }]);
});
