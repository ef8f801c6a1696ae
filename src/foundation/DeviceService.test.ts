import { expect, test, vi } from "vitest";
import { configureTerminal } from "../../sandbox/configure";
import { World } from "../../sandbox/world";

test("lists the store's terminals, to the handler and to whoever waits", async () => {
  const { app } = new World();
  await configureTerminal(app, "http://retaguarda:8080");
  await app.userService.login("supervisor", "1234");
  const { companyNumber, storeNumber, terminalNumber } = app.configService.config;
  const success = vi.fn();
  const list = await app.deviceService.listDevices(companyNumber, storeNumber, "NVT", success);
  expect(list?.terminals?.map((terminal) => terminal.deviceNumber)).toContain(terminalNumber);
  expect(success).toHaveBeenCalledWith(list);
});
