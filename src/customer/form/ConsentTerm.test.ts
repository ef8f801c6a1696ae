import { expect, test } from "vitest";
import { settled } from "../../../sandbox/devices/handClock";
import { popupOf, tap } from "../../../sandbox/operator";
import { signedIn } from "../../../sandbox/sale";
import { callsTo, disturb } from "../../../sandbox/steer";
import type { Business } from "../../foundation/Business";
import type { CustomerCtrl } from "../CustomerCtrl";

const EULA = "/v1/customer/eula";
const ana = { document: "52998224725", documentType: "CPF", name: "Ana", email: "ana@example.com" };

/** Opens the form with Ana's data, and taps "Confirmar". */
async function confirm(phone?: string, answer?: object, business?: Partial<Business>) {
  const world = await signedIn();
  const { app } = world;
  Object.assign(app.configService.config.business, { enable_end_user_license_agreement: true, ...business });
  if (answer) await disturb(world, { path: EULA, status: 200, ...answer });
  await app.screens.go("calderine.customer", { customerToEdit: { ...ana, address: { phone } } });
  const ctrl = app.screens.current?.ctrl as CustomerCtrl;
  void ctrl.validateCustomer();
  await settled();
  const typePin = async (pin: string) => {
    const { input } = popupOf(app).request;
    if (input) input.value = pin;
    await tap(app, "Confirmar");
  };
  return { world, app, ctrl, cart: app.cartService.cart, typePin };
}

test("a new customer joins the sale with the PIN that he was sent", async () => {
  const { world, app, cart, typePin } = await confirm("11987654321");
  expect(popupOf(app).request.title).toBe("Termo de consentimento");
  await typePin("");
  await typePin("4321");
  expect([popupOf(app).request.message, cart.customer]).toEqual(["PIN inválido.", undefined]);
  await tap(app, "OK");
  expect(popupOf(app).request.input?.value).toBe("");
  await typePin("1234");
  expect(cart.customer).toMatchObject({ name: "Ana", pinCode: "1234", pinType: "SMS" });

  const [search, ...confirmations] = await callsTo(world, EULA);
  expect(search?.query).toMatchObject({ documentValue: ana.document, phone: "5511987654321" });
  const block = expect.stringMatching(/^[\w+/]{22}==$/);
  expect(confirmations.map(({ body }) => body)).toMatchObject([{ pin: block }, { pin: block }]);
});

test("who has agreed before is asked for nothing; a phone that can't be right is not sent", async () => {
  const { world, app, cart } = await confirm("87654321", { body: { alreadyAccepted: true } });
  expect([app.popups.layers, cart.customer?.name]).toEqual([[], "Ana"]);
  const [search] = await callsTo(world, EULA);
  expect(search?.query).not.toHaveProperty("phone");
});

test("who may not buy here is asked for no PIN, which he could give only once", async () => {
  const { world, app, cart } = await confirm(undefined, undefined, { interstate_selling: false });
  expect(popupOf(app).request.message).toContain("outros estados");
  expect([await callsTo(world, EULA), cart.customer]).toEqual([[], undefined]);
});

test("who gives up the PIN stays out of the sale, and can be confirmed again", async () => {
  const { app, ctrl, cart, typePin } = await confirm();
  await tap(app, "Cancelar");
  expect([cart.customer, ctrl.form.customer.name]).toEqual([undefined, "Ana"]);
  void ctrl.validateCustomer();
  await settled();
  await typePin("1234");
  expect(cart.customer?.name).toBe("Ana");
});

const value = btoa("0123456789abcdef");
const UNKNOWN = "Erro consultando termo de consentimento do cliente";
test.each([
  [{ body: { key: { type: "AES", length: 256, value } } }, "Formato de criptografia não suportado"],
  [{ body: { key: { type: "AES", length: 128, value: "MTIz" } } }, "Formato de criptografia não suportado"],
  [{ status: 500, body: { message: "Em manutenção." } }, "Em manutenção."],
  [{ status: 500, body: {} }, UNKNOWN],
  [{ body: {} }, UNKNOWN],
])("%j lets nobody in: %s", async (answer, told) => {
  const { app, cart } = await confirm(undefined, answer);
  expect(popupOf(app).request.message).toBe(told);
  await tap(app, "OK");
  expect([app.popups.layers, cart.customer]).toEqual([[], undefined]);
});
