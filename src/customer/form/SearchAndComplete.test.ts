import { expect, test } from "vitest";
import { settled } from "../../../sandbox/devices/handClock";
import { popupOf, tap } from "../../../sandbox/operator";
import { signedIn } from "../../../sandbox/sale";
import { callsTo, disturb } from "../../../sandbox/steer";
import type { World } from "../../../sandbox/world";
import type { Business } from "../../foundation/Business";
import type { CartCustomer } from "../CartCustomer";
import type { CustomerCtrl } from "../CustomerCtrl";

const SEARCH = "/v1/customer/list";
const KNOWN = "52998224725";
const EMPLOYEE = "11144477735";
const NEW = "93541134780";
const NOBODY = "Cliente não encontrado, continue o cadastro do novo cliente.";
const NO_FACE =
  "Cliente não possui biometria facial. Para pagamento com TVL ou Lumo, direcione-o para cadastro!";
const registered: Partial<Business> = { enable_customer_crud_by_rest_api: true };
const tavo: Partial<Business> = { ...registered, customer_search_provider: "TAVO" };
const byFace: Partial<Business> = { ...registered, payment_auth_methods: { TVL: "FACE_DETECTION" } };

async function open(business: Partial<Business>, world?: World, params = {}) {
  world ??= await signedIn();
  const { app } = world;
  Object.assign(app.configService.config.business, business);
  await app.screens.go("calderine.customer", params);
  const ctrl = app.screens.current?.ctrl as CustomerCtrl;
  /** Closes all popups, and returns their titles and texts. */
  const readAll = async () => {
    const told: string[] = [];
    for (await settled(); app.popups.layers.length; ) {
      const { title, message, buttons } = popupOf(app).request;
      told.push(`${title}: ${message}`);
      await tap(app, buttons[0]?.text ?? "");
    }
    return told;
  };
  return { world, app, ctrl, readAll, name: () => ctrl.form.customer.name };
}

test.each<
  [string, Partial<Business>, string, Partial<CartCustomer>, told: string[], name: string | undefined]
>([
  ["unregistered", {}, KNOWN, {}, [], undefined],
  ["found", registered, KNOWN, {}, [], "Cliente Exemplo"],
  [
    "found, with warnings",
    byFace,
    KNOWN,
    { faceBiometryStatus: "NO_DATA", customerWarnings: ["Cartão vencido", "Cadastro antigo"] },
    [`Aviso: ${NO_FACE}`, "Aviso: Cartão vencido", "Aviso: Cadastro antigo"],
    "Cliente Exemplo",
  ],
  ["found, his face unasked", registered, KNOWN, { faceBiometryStatus: "NO_DATA" }, [], "Cliente Exemplo"],
  ["new", registered, NEW, {}, [`Erro: ${NOBODY}`], undefined],
  ["new in both places", tavo, NEW, {}, [`Erro: ${NOBODY}`, `Erro: ${NOBODY}`], undefined],
])("%s: the form tells what is known of a document", async (_case, business, document, more, told, name) => {
  const { world, ctrl, readAll, ...form } = await open(business);
  Object.assign(world.backOffice.data.customers[0] ?? {}, more);
  ctrl.searchCustomer(document);
  expect(await readAll()).toEqual(told);
  expect([ctrl.form.document.text, form.name(), ctrl.form.isKnown]).toEqual([document, name, Boolean(name)]);
});

test("who is missing at the first place is found at the second", async () => {
  const { world, ctrl, readAll, name } = await open(tavo);
  await disturb(world, { path: SEARCH, status: 404, body: { message: "Inexistente" } });
  ctrl.searchCustomer(KNOWN);
  expect([await readAll(), name()]).toEqual([["Erro: Inexistente"], "Cliente Exemplo"]);
  const calls = await callsTo(world, SEARCH);
  expect(calls.map(({ query }) => query.searchType)).toEqual(["CPF", "CPF_REST"]);
});

test("an answer about somebody else tells nothing", async () => {
  const { world, ctrl, readAll, name } = await open(registered);
  const items = [{ document: EMPLOYEE, name: "Fábio" }];
  await disturb(world, { path: SEARCH, status: 200, body: { items } });
  ctrl.searchCustomer(KNOWN);
  expect([await readAll(), name()]).toEqual([[`Erro: ${NOBODY}`], undefined]);
});

test("somebody who was sought before is sought at once", async () => {
  const customerToEdit = { document: KNOWN, documentType: "CPF" };
  const { name } = await open(tavo, undefined, { customerToEdit, autoSearchByCustomerDocument: true });
  await expect.poll(name).toBe("Cliente Exemplo");
});

test("an employee's discount is his alone, once he is registered", async () => {
  const world = await signedIn();
  const { app } = world;
  const identify = async (document: string) => {
    const discounts = [{ value: 12, source: "EMPLOYEE" }];
    await disturb(world, { path: "/v1/customer/discounts", status: 200, body: { discounts } });
    const { ctrl, readAll } = await open({ ...tavo, discount_employee_search_enabled: true }, world);
    ctrl.searchCustomer(EMPLOYEE);
    const told = await readAll();
    ctrl.searchCustomer(document);
    await readAll();
    void ctrl.validateCustomer();
    await readAll();
    return [told, app.cartService.cart.customer?.employeeDiscountPercentage];
  };
  const told = ["Desconto colaborador 12%: solicite documento: "];
  expect(await identify(KNOWN)).toEqual([told, undefined]);
  expect(await identify(EMPLOYEE)).toEqual([told, 12]);
});

test("a member's points wait until he joins the sale", async () => {
  const { app, ctrl, readAll } = await open({ loyalty_enabled: true, customer_mandatory_fields: "DOCUMENT" });
  const { cart } = app.cartService;
  ctrl.searchCustomer(KNOWN);
  expect(await readAll()).toEqual(["Info: O cliente tem 120 pontos."]);
  expect(cart.loyalty.pointsBalance).not.toBe(120);
  await ctrl.validateCustomer();
  expect([cart.loyalty.pointsBalance, cart.customer?.loyaltyParticipant]).toEqual([120, true]);
});

test("what is found after the operator has left changes nothing, and tells nothing", async () => {
  const { world, app, ctrl, name } = await open({ ...registered, loyalty_enabled: true });
  await disturb(world, { path: "/v1/loyalty/participant", delay: 1000 });
  ctrl.searchCustomer(KNOWN);
  await app.screens.go("calderine.cart");
  await world.clock.advance(1000);
  expect([app.popups.layers, name(), await callsTo(world, SEARCH)]).toEqual([[], undefined, []]);
});
