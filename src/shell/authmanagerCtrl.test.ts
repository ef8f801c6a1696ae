import { beforeEach, expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { signedIn } from "../../sandbox/sale";
import { callsTo, disturb } from "../../sandbox/steer";
import type { World } from "../../sandbox/world";
import type { App } from "../app";
import type { authmanagerCtrl } from "./authmanagerCtrl";

let world: World;
let app: App;
let payments: number;
let ctrl: authmanagerCtrl;
let done: Promise<void>;
beforeEach(async () => {
  world = await signedIn();
  app = world.app;
  payments = 0;
  app.events.on("CallPayOrderMethod", () => payments++);
});

async function confirm(login: string, password: string, params = {}) {
  await app.screens.go("calderine.authmanager", params);
  ctrl = app.screens.current?.ctrl as authmanagerCtrl;
  Object.assign(ctrl.user, { login, password });
  done = ctrl.managerAuthentication();
  await settled();
}
const outcome = () => [app.screens.current?.state.name, payments];

test.each([
  [{}, "controlled-medication-over-prescription", ["calderine.authmanager", 1]],
  [{ permission: "anything" }, "controlled-medication-over-prescription", ["calderine.authmanager", 1]],
  [{ permission: "partner-product" }, "partner-product", ["calderine.authmanager", 1]],
  [{ permission: "operator-balance", nextPage: "balance" }, "operator-balance", ["calderine.balance", 0]],
])("with %j a supervisor grants %s and it goes on", async (params, permission, after) => {
  await confirm("supervisor", "1234", params);
  await done;
  const [call] = await callsTo(world, "/v1/authorization");
  expect(call?.body).toEqual({ username: "supervisor", password: "1234", requiredPermissions: [permission] });
  expect(outcome()).toEqual(after);
});

test.each([
  ["operador", "1234", undefined, "Erro ao consultar autorização!"],
  ["supervisor", "0012", undefined, "Usuário ou senha inválidos."],
  ["supervisor", "1234", { status: 200, body: {} } as const, "Erro ao consultar autorização!"],
  ["supervisor", "1234", { status: 500, body: {} } as const, "Erro ao consultar autorização!"],
])("%s with %s (%j) is refused and led to the cart", async (login, password, fault, message) => {
  if (fault) await disturb(world, { path: "/v1/authorization", ...fault });
  await confirm(login, password, { permission: "operator-balance", nextPage: "balance" });
  expect(popupOf(app).request.message).toBe(message);
  await tap(app, "OK");
  await done;
  expect(outcome()).toEqual(["calderine.cart", 0]);
});

test("the operator may not authorise himself where that is forbidden, and stays", async () => {
  app.configService.config.business.self_authorizer = false;
  await confirm("operador", "1234");
  expect(popupOf(app).request.message).toBe("Proibido auto serviço!");
  await tap(app, "OK");
  await done;
  expect(outcome()).toEqual(["calderine.authmanager", 0]);
  expect(ctrl.canConfirm).toBe(true);
  expect(await callsTo(world, "/v1/authorization")).toEqual([]);
});
