import { BaseConfig } from "../../src/foundation/BaseConfig";
import { parameterTable } from "../../src/foundation/parameters/parameterTable";
import { allMethods } from "../../src/payment/menu/methods";
import type { Dice } from "../dice";
import { fullShop } from "../fullShop";

type Settings = Record<string, unknown>;

/** The devices that the app runs on, with the settings that they need. The first one is the most common. */
const devices: { name: string; platform?: "browser"; model?: string; settings?: Settings }[] = [
  { name: "a handheld with a camera" },
  { name: "a handheld with a camera" },
  {
    name: "a handheld with a scanner",
    settings: { "calderine.business.barcode-scanning-method": "SCANNER" },
  },
  {
    name: "a CT60",
    model: "CT60",
    settings: {
      "calderine.business.barcode-scanning-method": "SCANNER",
      "calderine.business.voucher-barcode-scanning-method": "SCANNER",
    },
  },
  { name: "an integrated card terminal", model: "Cielo_LIO" },
  { name: "a browser", platform: "browser" },
];

/**
 * The values that shops choose for a parameter. A value that is more common stands here more than once. Parameters that are
 * on or off need no row, unless half of the shops have them on.
 */
const choices: Record<string, unknown[]> = {
  "calderine.tefserver.provider": ["Quor", "SoftwareExpress"],
  "calderine.business.allow-different-customers-on-orders": [true, false],
  "calderine.business.allow-generate-order": [true, false],
  "calderine.business.apply-charges-on-payment-value": [true, false],
  "calderine.business.auto-select-unique-event": [true, false],
  "calderine.business.available-billing-payment-methods": ["DEBIT", "DEBIT CASH CREDIT QR_QUOR"],
  "calderine.business.campaign-enabled": [true, false],
  "calderine.business.customer-identification-types": [
    "CPF;EMAIL;TYPED_CARD;REGISTRATION;DIRECT;SCANNED_CPF;CHIP",
    "CPF",
    "CPF;EMAIL",
    "DIRECT",
    "CHIP;TYPED_CARD",
  ],
  "calderine.business.customer-search-provider": ["", "", "TAVO", "TORVE"],
  "calderine.business.default-home-screen": ["Camera", "Camera", "CustomerIdentification"],
  "calderine.business.default-product-search-operation": ["Barcode", "Typed"],
  "calderine.business.disable-order-redemption-calculation": [true, false],
  "calderine.business.enable-additional-services": [true, false],
  "calderine.business.enables-exchange-rfid-reading": [true, false],
  "calderine.business.enables-rfid-reading": [true, false, false],
  "calderine.business.exchange-max-days": [1, 30],
  "calderine.business.fiscal-cart.order-operations": ["", "READY_TO_PACK=V2"],
  "calderine.business.giftcard_service_provider": ["GIVEX", "GIVEX", "PROMO"],
  "calderine.business.item-multiplication-enabled": [true, false],
  "calderine.business.loyalty-provider": ["", "", "PROMO"],
  "calderine.business.mobile-recharge-mode": ["TEF", "QWS"],
  "calderine.business.multiple-orders-enabled": [true, false],
  "calderine.business.operations": [
    "EXCHANGE;RETURN;DONATION;BILLING_PAYMENT;ANNULMENT",
    "EXCHANGE_V2;RETURN;DONATION;BILLING_PAYMENT;ANNULMENT",
    "EXCHANGE_V3;RETURN;DONATION;BILLING_PAYMENT;ANNULMENT",
  ],
  "calderine.business.order-with-delivery-of-merged-items-allowed": [true, false],
  "calderine.business.parking-sale-value": [100, 100, 0.01, 250],
  "calderine.business.partials-payments-enabled": [true, true, false],
  "calderine.business.payment-insurance-provider": ["TAVO", "TORVE"],
  "calderine.business.payment-link.screen-mode": ["MANUAL_ORDER_CREATION", "AUTOMATIC_ORDER_CREATION"],
  "calderine.business.payment-link.service-provider": ["QUOR_BRISTO_LINK", "PAGAR_ME"],
  "calderine.business.payment-plan-enabled": [true, false],
  "calderine.business.payment_auth_methods": ["", "TOTVSCARD_CREDIT_BOOK=FACE_DETECTION"],
  "calderine.business.payment_auth_providers": ["TOTVSCARD_CREDIT_BOOK=CORVANE_V1"],
  "calderine.business.price_change_behavior": ["NONE", "CONSTRAINED_PRICE"],
  "calderine.business.price_override": [true, false],
  "calderine.business.promotion-engine-enabled": [true, false],
  "calderine.business.reserve-product-required-enabled": [true, false],
  "calderine.business.return-max-days": [2, 30, 30],
  "calderine.business.scan-order-sold-in-store-items": [true, false],
  "calderine.business.search-orders-return-date-minus": [0, 1, 1],
  "calderine.business.seller-identification-mode": ["desativado", "desativado", "item", "venda"],
};

/** One of so many other switches is the opposite of what it is in the full shop or, if it isn't there, in the app. */
const ODD = 10;

/**
 * Draws the settings of a shop, the habits of its back office, and the device of its operator. `drawn` has those settings
 * that differ between shops.
 */
export function drawShop(dice: Dice) {
  const settings: Settings = { ...fullShop };
  settings["calderine.business.available-payment-methods"] = allMethods
    .filter(({ exclusive }) => !exclusive)
    .map(({ id }) => id)
    .join(" ");
  settings["calderine.business.order.order-search-screen.operations"] =
    "DETAIL_ORDER CANCEL_ORDER LOAD_ORDER";
  const drawn: Settings = {};
  for (const [parameter, isOn] of Object.entries(switches()))
    if (dice.random(ODD) === 0) drawn[parameter] = !(settings[parameter] ?? isOn);
  for (const [parameter, values] of Object.entries(choices)) drawn[parameter] = dice.pick(values);
  const device = dice.pick(devices);
  Object.assign(drawn, device.settings);
  const habits = { givesFullPrices: dice.pick([true, false]), planLimit: dice.pick([undefined, 5000]) };
  return { device, drawn, habits, settings: { ...settings, ...drawn } };
}

/** All parameters that are on or off, with the app's built-in values. */
function switches(): Record<string, boolean> {
  const config = new BaseConfig();
  return Object.fromEntries(
    Object.entries(parameterTable).flatMap(([parameter, row]) => {
      const [field] = [row].flat();
      const value = `${field}`
        .split(".")
        .reduce<unknown>((part, name) => Reflect.get(Object(part), name), config);
      const isOwn = parameter.startsWith("calderine.business.");
      return isOwn && typeof value === "boolean" ? [[parameter, value]] : [];
    }),
  );
}
