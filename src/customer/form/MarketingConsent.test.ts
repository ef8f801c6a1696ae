import { expect, test } from "vitest";
import { signedIn } from "../../../sandbox/sale";
import type { CustomerCtrl } from "../CustomerCtrl";
import { MarketingConsent } from "./MarketingConsent";

test.each([
  [undefined, [], []],
  [
    "email:email;phone:phonecall|sms,whatsapp",
    ["Deseja receber E-mails?"],
    ["Deseja receber ligações / SMS?", "Deseja receber WhatsApp?"],
  ],
  ["email:sms|bogus", ["Deseja receber SMS?"], []],
  ["phone:sms,,bogus,toString;phone:whatsapp;phone:;phone", [], ["Deseja receber WhatsApp?"]],
  [
    " phone: sms | whatsapp;Phone:sms;email: email;fax:sms",
    ["Deseja receber E-mails?"],
    ["Deseja receber SMS / WhatsApp?"],
  ],
])("%s asks for %j and %j", (setting, email, phone) => {
  const consent = new MarketingConsent(setting);
  const labels = (field: "email" | "phone") => consent.boxesOf(field).map(({ label }) => label);
  expect([labels("email"), labels("phone")]).toEqual([email, phone]);
});

test("a customer wants what he ticked, as long as he can be reached there", async () => {
  const { app } = await signedIn();
  Object.assign(app.configService.config.business, {
    show_marketing_fields: true,
    customer_data_marketing_fields: "email:email;phone:phonecall|sms,whatsapp",
  });
  const known = { document: "52998224725", name: "Ana", email: "ana@example.com" };
  const marketingPreferences = { phoneCall: false, sms: false, email: true, whatsapp: true };
  await app.screens.go("calderine.customer", { customerToEdit: { ...known, marketingPreferences } });
  const ctrl = app.screens.current?.ctrl as CustomerCtrl;
  const { form } = ctrl;
  const wanted = () =>
    Object.entries(form.customer.marketingPreferences ?? {}).flatMap(([channel, isWanted]) =>
      isWanted ? channel : [],
    );
  expect([wanted(), form.isReachableBy("phone")]).toEqual([["email"], false]);
  for (const [document, channels] of [
    ["11144477735", []],
    [known.document, ["email"]],
  ] as const) {
    ctrl.searchCustomer(document);
    expect(wanted()).toEqual(channels);
  }

  form.change(form.phoneField, "11987654321");
  const [calls, whatsapp] = form.consent?.boxesOf("phone") ?? [];
  if (!calls || !whatsapp) throw new Error("nothing is asked");
  form.consent?.tick(calls, true);
  form.consent?.tick(whatsapp, true);
  form.changeEmail("");
  form.changeEmail("ana@example.com");
  form.consent?.tick(whatsapp, false);
  expect(wanted()).toEqual(["phoneCall", "sms"]);
  await ctrl.validateCustomer();
  expect(app.cartService.cart.customer?.marketingPreferences).toMatchObject({
    phoneCall: true,
    email: false,
  });
});
