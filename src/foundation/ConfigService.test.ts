import { beforeEach, expect, test } from "vitest";
import { World } from "../../sandbox/world";
import type { App } from "../app";
import type { WireRequest } from "../platform/http";
import { BaseConfig } from "./BaseConfig";

let world: World;
let app: App;
beforeEach(() => {
  world = new World();
  app = world.app;
});

test("a new configuration takes the place of the live one, whole", () => {
  const { configService } = app;
  const live = configService.config;
  Object.assign(live, { addedByScreen: 1 });

  const next = new BaseConfig();
  next.quorwebservices.host = "retaguarda";
  configService.updateStorage(next);
  expect(configService.config).toBe(live);
  expect(live).toEqual(next);
  expect(configService.systemData.currentQuorWebservicesHost).toBe("retaguarda");
});

test("an item shows the code that the settings name", () => {
  const { business } = app.configService.config;
  const item = { productCode: "1001", automationCode: "789" };
  const shown = ["AUTOMATION_CODE", "EXTERNAL_CODE", "INTERNAL"].map((type) => {
    business.product_code_display_type = type;
    return app.fields.getItemDisplayCode(item);
  });
  expect(shown).toEqual(["789", "", "1001"]);
  expect(app.fields.getItemDisplayCode(undefined)).toBe("");
});

test.each([
  [true, "SOFTWARE_EXPRESS", ["certificates/mozilla.pem"]],
  [false, "SOFTWARE_EXPRESS", []],
  [true, "OTHER", []],
])(
  "certificates reach the device when the card server needs them: secure %s, %s",
  async (secure, sslProvider, read) => {
    const asked: string[] = [];
    app.platform.http = {
      async send({ url }: WireRequest) {
        asked.push(url);
        return {
          kind: "answer",
          status: 200,
          statusText: "OK",
          headers: {},
          body: "-----BEGIN CERTIFICATE-----",
        };
      },
    };
    Object.assign(app.configService.config.tefserver, { secure, sslProvider });
    app.configService.updateAppSettings();
    await world.clock.advance(0);
    expect(asked).toEqual(read);
    expect(world.store.get("CERTIFICATE-mozilla.pem")).toBe(
      read.length ? "-----BEGIN CERTIFICATE-----" : undefined,
    );
  },
);
