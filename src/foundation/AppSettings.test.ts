import { describe, expect, test } from "vitest";
import { type AppSettings, deriveSettings } from "./AppSettings";
import { BaseConfig } from "./BaseConfig";
import type { Business } from "./Business";

function settings(business: object, state?: string): AppSettings & { notes: string[] } {
  const config = new BaseConfig();
  Object.assign(config.business, business);
  config.store = state ? { address: { state } } : null;
  const notes: string[] = [];
  return { ...deriveSettings(config, (text) => notes.push(text)), notes };
}

test("a terminal that nobody has configured sells by the built-in rules", () => {
  expect(settings({})).toMatchObject({
    loginKeyboardType: "text",
    campaignEnabled: false,
    gifcardRechargeEnabled: false,
    createDANFE: true,
    operations: undefined,
    exchangeMaxDays: 1,
    returnMaxDays: 2,
    defaultRequestTimeoutInMillis: 60_000,
    pafTimeout: 120_000,
    minimumValueFiscalIdentification: 10_000,
    maximumSaleValue: 200_000,
    mandatoryFiscalFields: [],
    fiscalMenuEnabled: false,
  });
});

test.each<[Partial<Record<keyof Business, unknown>>, Partial<AppSettings>]>([
  [{ campaign_enabled: null }, { campaignEnabled: true }],
  [{ enable_type_nfce: null }, { createDANFE: true }],
  [{ enable_type_nfce: false }, { createDANFE: false }],
  [{ promotion_engine_enabled: "true" }, { promotionEngine: false }],
  [{ allows_discount_rule_overlap: "false" }, { allowsDiscountRuleOverlap: false }],
  [{ giftcard_recharge_methods: ["DEBIT"] }, { gifcardRechargeEnabled: true }],
  [{ giftcard_recharge_methods: null }, { gifcardRechargeEnabled: false }],
  [{ operations: "REPRINT; EXCHANGE" }, { operations: ["REPRINT", "EXCHANGE"] }],
  [{ available_reports: "" }, { reports: undefined }],
  [
    { exchange_max_days: 0, return_max_days: 30 },
    { exchangeMaxDays: 1, returnMaxDays: 30 },
  ],
  [{ paf_timeout: 60 }, { pafTimeout: 120_000 }],
  [{ paf_timeout: 61 }, { pafTimeout: 61_000 }],
])("%o", (business, expected) => {
  expect(settings(business)).toMatchObject(expected);
});

test("no request outlasts the session", () => {
  const short = settings({ application_idle_timeout: 90, default_request_timeout: 120 });
  expect(short.defaultRequestTimeoutInMillis).toBe(90_000);
  expect(short.notes[0]).toContain("Requisição usará o timeout de sessão (90s).");
  expect(
    settings({ application_idle_timeout: 120, default_request_timeout: 120 }).defaultRequestTimeoutInMillis,
  ).toBe(120_000);
});

describe("limits by state", () => {
  test.each<[list: unknown, state: string | undefined, minimum: number, warnings: number]>([
    [" sp = 5000 ; RJ=abc", "sp", 5000, 0],
    [" sp = 5000 ; RJ=abc", "RJ", 10_000, 1],
    ["RJ=abc;RJ=3000.50", "RJ", 3000.5, 1],
    ["SP=5000;SP=6000", "SP", 5000, 0],
    ["SP=1=2;SP", "SP", 10_000, 0],
    ["SP=5000", undefined, 10_000, 0],
    [7000, "SP", 10_000, 0],
  ])("%s in %s", (list, state, minimum, warnings) => {
    const { minimumValueFiscalIdentification, notes } = settings(
      { minimum_value_for_fiscal_identification: list },
      state,
    );
    expect(minimumValueFiscalIdentification).toBe(minimum);
    expect(notes.filter((text) => text.startsWith("Valor inválido para UF"))).toHaveLength(warnings);
  });

  test("fields and menu", () => {
    const business = { mandatory_fiscal_fields: "SP=email, phone;RJ=", fiscal_menu_ufs: "sp; RJ" };
    expect(settings(business, "SP")).toMatchObject({
      mandatoryFiscalFields: ["EMAIL", "PHONE"],
      fiscalMenuEnabled: true,
    });
    expect(settings(business, "RJ")).toMatchObject({ mandatoryFiscalFields: [], fiscalMenuEnabled: true });
    expect(settings(business, "MG")).toMatchObject({ mandatoryFiscalFields: [], fiscalMenuEnabled: false });
  });
});
