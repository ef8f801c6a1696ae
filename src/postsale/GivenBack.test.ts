import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { onHandheld } from "../../sandbox/sale";
import { type GivenPayment, NotGivenBack } from "./GivenBack";

const payment: GivenPayment = {
  name: "card 7",
  value: 50,
  sale: "venda 512",
  operation: "devolução",
  day: "2027-03-10",
};
const lost = { status: -1 };
const refused = { status: 409 };

test.each<[what: string, answers: unknown[], state: "asked" | "done" | undefined, asked: number]>([
  ["was refused", [refused], undefined, 1],
  ["was refused, and then went back", [refused, undefined], "done", 2],
  ["may have gone back", [lost], "asked", 1],
  ["may have gone back, and now nothing is left of it", [lost, refused], "done", 2],
  ["may have gone back, but has not", [lost, new NotGivenBack()], undefined, 2],
  ["went back", [undefined, undefined], "done", 1],
])("the device knows of a payment that %s, also after a restart", async (_what, answers, state, asked) => {
  const world = await onHandheld();
  let calls = 0;
  let isBack = false;
  for (const answer of answers) {
    const tell = async () => {
      calls++;
      if (answer) throw answer;
    };
    isBack = await world.app.givenBack.giveBack(payment, tell).then(
      () => true,
      () => false,
    );
    world.restart();
    await onHandheld(world);
  }
  const known = await world.app.givenBack.stateOf(payment.name);
  expect([known, calls, isBack]).toEqual([state, asked, state === "done"]);
});

test("a device without room forgets nothing that may have gone back", async () => {
  const { app, files } = await onHandheld();
  await app.givenBack.giveBack(payment, () => Promise.reject(lost)).catch(() => {});
  files.write = () => Promise.reject(new Error("no room"));
  await expect(app.givenBack.giveBack(payment, async () => {})).rejects.toThrow("Libere espaço");
  expect(await app.givenBack.stateOf(payment.name)).toBe("asked");
});

test("after one failed read of the records, returns can be finished, and services sold", async () => {
  const { app, files } = await onHandheld();
  const { exists } = files;
  files.exists = () => Promise.reject(new Error("busy"));
  const sell = () => app.grantedServices.keep([{ operationType: "GIFT_CARD_RELOAD", value: 50 }]);
  await app.givenBack.forget([payment.name]);
  for (const attempt of [() => app.givenBack.stateOf(payment.name), sell])
    await expect(attempt()).rejects.toThrow("busy");
  files.exists = exists;
  await sell();
  expect(await app.givenBack.stateOf(payment.name)).toBeUndefined();
});

test("who signs in next reads once of each sale whose customer has both money and goods", async () => {
  const world = await onHandheld();
  const other = { ...payment, name: "card 8", value: 30, sale: "venda 513" };
  for (const each of [payment, other]) await world.app.givenBack.giveBack(each, async () => {});
  const signIn = async () => {
    world.restart();
    const { app } = await onHandheld(world);
    const read = app.givenBack.tellOpen();
    const texts: string[] = [];
    for (await settled(); app.popups.layers.length; await tap(app, "OK"))
      texts.push(`${popupOf(app).request.message}`.replaceAll("\u00a0", " "));
    await read;
    return texts;
  };
  expect(await signIn()).toEqual([
    expect.stringMatching(/R\$ 50,00.* da venda 512\./),
    expect.stringMatching(/R\$ 30,00.* da venda 513\./),
  ]);
  expect(await signIn()).toEqual([]);
});
