import { beforeEach, describe, expect, test } from "vitest";
import { onHandheld, product, sell } from "../../sandbox/sale";
import { World } from "../../sandbox/world";
import type { App } from "../app";
import { bothForms } from "../capture/epc";
import { defaultParameters, parseParameters } from "../eft/readers/parameterString";
import type { OrderSearchListCtrl } from "../order/OrderSearchListCtrl";
import { BaseConfig } from "./BaseConfig";

let world: World;
let app: App;
beforeEach(() => {
  world = new World("Android");
  app = world.app;
  Object.assign(app.configService.config, {
    storeNumber: "12",
    quorwebservices: { host: "retaguarda", port: "8443", secure: true },
  });
});

/** The live configuration after the back office has sent these business parameters. */
function apply(parameters: Record<string, unknown>) {
  const list = Object.entries(parameters).map(([key, value]) => ({ fqdn: `calderine.${key}`, value }));
  app.configUpdateService.loadParameters(list);
  return app.configService.config;
}

test("a new device becomes a terminal of its store", async () => {
  world.backOffice.data.settings["calderine.business.sox-enabled"] = true;
  await app.configUpdateService.loadBaseConfigurations();
  await app.configUpdateService.loadAppConfigurations();

  const { config, systemData } = app.configService;
  expect(config).toMatchObject({
    configLoaded: true,
    appType: "QUOR-NERVA-TOLMO",
    companyNumber: 1,
    storeNumber: "0012",
    terminalNumber: 7,
    store: { address: { state: "SP" } },
    quorwebservices: { host: "retaguarda", port: "8443", secure: true },
    business: { sox_enabled: true },
  });
  expect(systemData.currentQuorWebservicesHost).toBe("retaguarda");
});

test("a refused registration says why and leaves the terminal what it was", async () => {
  app.configService.config.storeNumber = "99";
  const before = structuredClone(app.configService.config);
  await expect(app.configUpdateService.loadBaseConfigurations()).rejects.toMatchObject({
    data: { message: "Loja 99 não encontrada." },
  });
  expect(app.configService.config).toEqual(before);
});

describe("a parameter list", () => {
  test("replaces everything but the terminal's identity", () => {
    const { config } = app.configService;
    apply({ theme: "Azul", "tefserver.host": "tef", "business.printing-enabled": null });
    expect(config).toMatchObject({ theme: "Azul", tefserver: { host: "tef" } });
    expect(config.business.printing_enabled).toBe(null);

    apply({ storeNumber: "77", "quorwebservices.host": "outro", "business.unheard-of": 1, constructor: 1 });
    const { storeNumber, quorwebservices, appType } = config;
    expect(config).toEqual(
      Object.assign(new BaseConfig(), { configLoaded: true, storeNumber, quorwebservices, appType }),
    );
    expect([storeNumber, quorwebservices.host]).toEqual(["12", "retaguarda"]);
  });

  test.each([
    ["available-payment-methods", "CREDIT, DEBIT", "available_payment_methods", ["CREDIT", "", "DEBIT"]],
    ["available-payment-methods", "", "available_payment_methods", []],
    ["payment-link-send-methods", "", "payment_link_send_methods", ["WHATSAPP"]],
    ["sitef-qr-not-accepted-vouchers", null, "sitef_qr_not_accepted_vouchers", undefined],
    ["interstate-selling-allowed-modes", "A / B", "interstate_selling_allowed_modes", ["A", "B"]],
    ["price-change-reasons", "Avaria|Outra loja", "price_change_reasons_list", ["Avaria", "Outra loja"]],
    [
      "available_payment_methods_names",
      "CREDIT = Crédito; PIX",
      "available_payment_methods_names",
      [{ id: "CREDIT", name: "Crédito" }, { id: "PIX" }],
    ],
    ["biometric-payment-methods", " credit;debit ", "biometric_payment_methods", ["CREDIT", "DEBIT"]],
    ["biometric-payment-methods", "CREDIT, DEBIT", "biometric_payment_methods", ["CREDIT", "", "DEBIT"]],
    ["disabled-credit-card-bins", "411111, 555555", "disabled_credit_card_bins", ["411111", "555555"]],
    ["barcode-scanning-method", "CAMERA ", "barcode_scanning_method", "CAMERA"],
    ["promo-voucher-label", " Vale , Vales ", "promo_voucher_label", ["Vale", "Vales"]],
    ["showrooming-label", `  ${"x".repeat(40)} `, "showrooming_label", "x".repeat(25)],
    ["voucher.auto-search-fields", "CPF EMAIL", "voucher", { auto_search_fields: ["CPF", "EMAIL"] }],
    ["displays-interest-installment-amounts", null, "displays_interest_installment_amounts", true],
    ["displays-interest-installment-amounts", false, "displays_interest_installment_amounts", false],
    ["add-fiscal-document-msg", "", "add_fiscal_document_msg", "Deseja adicionar CPF na nota?"],
    ["product-code-character-type", "NUMERIC", "product_code_character_type", "numeric"],
    ["product-code-character-type", null, "product_code_character_type", "numeric"],
    ["seller-identification-mode", null, "seller_identification_mode", "desativado"],
    ["default-request-timeout", "90", "default_request_timeout", 90],
    ["default-request-timeout", 60, "default_request_timeout", 60],
    ["default-request-timeout", "muito", "default_request_timeout", 60],
    ["enable-prescription", true, "prescription", true],
  ])("%s: %o", (key, value, field, expected) => {
    const { business } = apply({ [`business.${key}`]: value });
    expect(business[field as keyof typeof business]).toEqual(expected);
  });

  test.each([
    ["product-code-character-type", 5],
    ["available-payment-methods", true],
    ["disabled-credit-card-bins", 123456],
    ["payment_auth_methods", false],
  ])("with %s: %o changes nothing", (key, value) => {
    apply({ theme: "Azul" });
    expect(() => apply({ theme: "Verde", [`business.${key}`]: value })).toThrow(
      `O parâmetro de configuração 'calderine.business.${key}' tem um valor inválido no servidor.`,
    );
    expect(app.configService.config.theme).toBe("Azul");
  });

  test("keeps the blanks of a password", () => {
    expect(apply({ "tefserver.httpsPassword": " a " }).tefserver.httpsPassword).toBe(" a ");
  });

  test("may hold null for a setting, which then has no value", async () => {
    const { backOffice } = await onHandheld(world);
    apply({
      "business.show_marketing_fields": true,
      "business.customer_data_marketing_fields": null,
      "business.order.order-search-screen.operations": null,
      "business.favorite-products-enabled": true,
      "business.favorite-products-max-limit": null,
      "business.epc-enable-prefix": null,
      "business.epc-disable-prefix": "E28",
      "tefserver.host": null,
    });
    await app.screens.go("calderine.customer");
    expect(app.screens.current?.ctrl).toHaveProperty("form");
    await app.screens.go("calderine.order-search-list");
    const orders = app.screens.current?.ctrl as OrderSearchListCtrl;
    expect(orders.mayDetailOrder()).toBe(false);
    await app.favoriteService.addFavorite(product());
    expect(backOffice.data.favorites["1001"]).toContain("1001");
    expect(bothForms(app, "E20777")).toEqual(["777", "E28777"]);
    expect(parseParameters(defaultParameters(app))).toContain(";IPServidor=;");
  });

  test("is logged without its secrets", () => {
    const logged: string[] = [];
    app.logService.add({ log: (_level, message) => logged.push(String(message)) });
    apply({
      "tefserver.certificatePassword": "segredo",
      "tefserver.certificateActivationKey": "segredo",
      "tefserver.httpsPassword": "segredo",
      "business.triple-des-key": "segredo",
    });
    expect(logged.join()).toContain('"triple_des_key":"*****"');
    expect(logged.join()).not.toContain("segredo");
  });

  test("sets how long an operator may be away, also by saying nothing of it any more", async () => {
    let expired = false;
    app.events.on("IdleTimeout", () => {
      expired = true;
    });
    app.idleWatcher.watch();
    apply({ "business.application-idle-timeout": 60 });
    apply({});
    await world.clock.advance(66_000);
    expect(expired).toBe(false);
    world.device.emit("activity");
    const { business } = apply({ "business.application-idle-timeout": 90 });
    expect(business.application_idle_timeout).toBe(90);
    await world.clock.advance(94_000);
    expect(expired).toBe(false);
    await world.clock.advance(1_000);
    expect(expired).toBe(true);
  });

  test("that is none is refused", () => {
    expect(() => app.configUpdateService.loadParameters("<html>" as never)).toThrow("lista de parâmetros");
  });
});

describe("the first sale number", () => {
  test.each([
    ["begins the day on a new terminal", {}, 100],
    ["goes on where the running app stands", { nsu: 150, date: "2027-03-10T15:00:00Z" }, 151],
    ["begins the day when the app stands on an earlier one", { nsu: 150, date: "2027-03-09T15:00:00Z" }, 100],
  ])("%s", async (_what, storage, next) => {
    app.configService.nsuControll.updateStorageNSU(storage);
    await app.configUpdateService.nextNsu();
    expect(app.configService.nsuControll.currentCartNSU()).toBeUndefined();
    expect(app.configService.nsuControll.incrementCartNSU()).toBe(next);
  });

  test("goes on after the sales that the back office knows of, where the settings say so", async () => {
    const { backOffice } = world;
    backOffice.data.settings["calderine.business.remote_nsu_sync"] = true;
    await sell(await onHandheld(world), product());
    // The same device, after somebody has deleted all its files.
    const { app } = await onHandheld(Object.assign(new World("Android"), { backOffice }));
    expect(app.configService.config.terminalNumber).toBe(7);
    expect(app.cartService.cart.nsu).toBe(101);
  });
});
