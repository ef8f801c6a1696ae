import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { signedIn } from "../../sandbox/sale";
import { callsTo } from "../../sandbox/steer";
import type { Business } from "../foundation/Business";
import type { ScreenName } from "../shell/states";
import type { CustomerSearchCtrl } from "./CustomerSearchCtrl";
import { identificationTypes, identifyBy } from "./identificationTypes";

async function open(screen: ScreenName, business: Partial<Business> = {}) {
  const world = await signedIn();
  const { app } = world;
  Object.assign(app.configService.config.business, business);
  await app.screens.go(screen);
  const shown = () => app.screens.current?.state.name;
  return { world, app, shown, ctrl: app.screens.current?.ctrl as CustomerSearchCtrl };
}

test.each([
  ["52998224726", "CPF inválido"],
  ["39053344705", "Proibido auto serviço!"],
])("the CPF %s is refused while it is typed: %s", async (cpf, refusal) => {
  const { app, ctrl } = await open("calderine.customercpfsearch");
  const changed = ctrl.changeDocument(cpf);
  await settled();
  expect(popupOf(app).request.message).toBe(refusal);
  await tap(app, "OK");
  await changed;
  expect([ctrl.document.text, ctrl.canSearchDocument]).toEqual(["", false]);
});

test("where other documents count too, the back office says whether they are right", async () => {
  const { world, ctrl, shown, app } = await open("calderine.customercpfsearch", {
    enable_more_documents: true,
  });
  ctrl.document.type = "PASSPORT";
  await ctrl.changeDocument("A1");
  expect(ctrl.canSearchDocument).toBe(true);
  ctrl.document.type = "CNPJ";
  await ctrl.changeDocument("11444777000162");
  void ctrl.searchDocument();
  const [{ query }] = await callsTo(world, "/v1/customer/list");
  expect(query).toMatchObject({ searchType: "CNPJ", searchValue: "11444777000162" });
  await tap(app, "OK");
  await expect.poll(shown).toBe("calderine.customermenu");
});

test.each<[ScreenName, searchType: string, value: string]>([
  ["calderine.customercardnumbersearch", "TYPED_CARD", "6060110000000017"],
  ["calderine.customerregistrationnumbersearch", "REGISTRATION", "3050"],
])("%s seeks by %s", async (screen, searchType, searchValue) => {
  const { world, app, ctrl } = await open(screen);
  ctrl.number = "12";
  expect(ctrl.canSearchNumber).toBe(false);
  ctrl.number = searchValue;
  void ctrl.searchNumber();
  const [{ query }] = await callsTo(world, "/v1/customer/list");
  expect(query).toMatchObject({ searchType, searchValue });
  expect(app.popups.layers).toMatchObject([{ kind: "window" }]);
});

test("the menu offers the store's ways by its names; only from some of them a way leads back", async () => {
  const { app, shown } = await open("calderine.customermenu", {
    customer_identification_types: "TYPED_CARD;OTHER;CPF;TYPED_CARD;EMAIL",
    customer_identification_names: [
      { id: "TYPED_CARD", name: "Cartão da loja" },
      { id: "CPF", name: "Documento" },
    ],
  });
  const ways = identificationTypes(app);
  expect(ways.map(({ description }) => description)).toEqual(["Cartão da loja", "CPF", "E-mail"]);

  const [card, cpf] = ways;
  await identifyBy(app, cpf);
  expect(app.utilService.canNavigateBack()).toBe(false);
  await app.screens.go("calderine.customermenu");
  await identifyBy(app, card);
  expect(app.utilService.canNavigateBack()).toBe(true);
  await app.utilService.navigateBack();
  expect(shown()).toBe("calderine.customermenu");
});
