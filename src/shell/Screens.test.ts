import { beforeEach, expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { tap } from "../../sandbox/operator";
import { World } from "../../sandbox/world";
import type { App } from "../app";
import type { View } from "./Screens";
import { states } from "./states";

let app: App;
beforeEach(() => {
  app = new World().app;
});
const current = () => app.screens.current?.state.name;

test("every screen has its controller and its layout, and no controller is left over", async () => {
  const layouts = import.meta.glob<string>("../views/**/*.tsx", { query: "?raw", import: "default" });
  const sources = import.meta.glob<string>("../*/**/*Ctrl*.ts", { query: "?raw", import: "default" });
  const files = Object.entries(sources).filter(([path]) => !path.includes(".test."));
  const controllers = new Map(files.map(([path, source]) => [path.replace(/^.*\/|\.ts$/g, ""), source]));
  const unused = new Set(controllers.keys());
  for (const { controller = "", name, redirectTo, view } of states.values()) {
    if (redirectTo) continue;
    unused.delete(controller);
    if (controller)
      expect(await controllers.get(controller)?.(), name).toMatch(
        new RegExp(`export class ${controller}\\b`),
      );
    const layout = `../${typeof view === "function" ? view(app) : view}.tsx`;
    // Without this frame a screen would have neither a menu nor a way back.
    if (name !== "calderine") expect(await layouts[layout]?.(), layout).toMatch(/<\w*Screen\b/);
  }
  expect([...unused]).toEqual([]);
});

test("no way back leads to a screen that knows who has allowed it", () => {
  const allowed = [...states.values()].filter(
    ({ params }) => "authorizer" in params || "authorizations" in params,
  );
  expect(allowed.filter(({ isBehindCheck }) => !isBehindCheck).map(({ name }) => name)).toEqual([]);
});

test("a screen gets the parameters it declares, as they are, and no others", async () => {
  const saleDocuments = ["receipt"];
  app.cartService.initCart();
  app.closingService.close = () => new Promise(() => {});
  await app.screens.go("calderine.paymentresult", {
    saleDocuments,
    parkingProcessed: undefined,
    order: 1,
  } as object);

  const { params } = app.screens.current ?? {};
  expect(params).toEqual({ processSale: true, saleDocuments, parkingProcessed: false });
  expect(params?.saleDocuments).toBe(saleDocuments);
});

test("the shell lives as long as the operator moves inside it, a screen until it is left", async () => {
  await app.screens.go("calderine.financial");
  const { shell, current: first } = app.screens;
  await app.screens.go("calderine.balance");
  expect(app.screens.shell).toBe(shell);
  expect([shell?.visit.ended, first?.visit.ended]).toEqual([false, true]);

  await app.screens.go("externalloading");
  expect(app.screens.shell).toBeUndefined();
  expect(shell?.visit.ended).toBe(true);
});

test("from the end of a session on no screen opens but the sign-in, also one that was on its way", async () => {
  await app.screens.go("calderine.financial");
  const opening = app.screens.go("calderine.balance");
  app.screens.halt();
  await Promise.all([opening, app.screens.go("calderine.supply")]);
  expect(current()).toBe("calderine.financial");
  await app.screens.go("login");
  await app.screens.go("calderine.balance");
  expect(current()).toBe("calderine.balance");
});

test("the way back leads through the screens that were kept, with their parameters", async () => {
  await app.screens.go("calderine.productsearchresult", { searchResult: "shirts" });
  await app.screens.go("calderine.productdetail", {}, { keepBack: true });
  await app.screens.back();

  expect(current()).toBe("calderine.productsearchresult");
  expect(app.screens.current?.params.searchResult).toBe("shirts");
  expect(app.screens.canGoBack).toBe(false);
});

test("without a connection the operator stays where he is, and can try again", async () => {
  await app.screens.go("calderine.financial");
  let connected = false;
  app.screens.loadView = async () => {
    if (!connected) throw new TypeError("Failed to fetch");
    return (() => null) as View;
  };

  const first = app.screens.go("calderine.balance");
  await settled();
  await tap(app, "Cancelar");
  await first;
  expect(current()).toBe("calderine.financial");
  expect(app.screens.current?.visit.ended).toBe(false);

  const second = app.screens.go("calderine.balance");
  await settled();
  connected = true;
  await tap(app, "Tentar novamente");
  await second;
  expect(current()).toBe("calderine.balance");
});

test("a screen that was open before opens again without fetching its code", async () => {
  const fetched: string[] = [];
  app.screens.loadView = async (name) => {
    fetched.push(name);
    return (() => null) as View;
  };
  await app.screens.go("calderine.financial");
  await app.screens.go("calderine.balance");
  fetched.length = 0;
  await app.screens.go("calderine.financial");
  expect([current(), fetched]).toEqual(["calderine.financial", []]);
});

test("the newest move wins, however slowly the others load", async () => {
  let arrive = () => {};
  const slow = new Promise<void>((resolve) => (arrive = resolve));
  app.screens.loadView = async () => {
    await slow;
    return (() => null) as View;
  };
  const overtaken = app.screens.go("calderine.balance");
  app.screens.loadView = async () => (() => null) as View;
  await app.screens.go("externalloading");
  arrive();
  await overtaken;

  expect(current()).toBe("externalloading");
  expect(app.screens.shell).toBeUndefined();
});
