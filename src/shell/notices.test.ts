import { expect, test } from "vitest";
import { World } from "../../sandbox/world";

test("a new message takes the bar of the old one, and the time starts anew", async () => {
  const { app, clock } = new World();
  const gone: string[] = [];
  const show = (message: string, time?: "LONG" | "INDETERMINATE") =>
    app.snackbar.show({ message, time }).then(() => gone.push(message));
  void show("A", "INDETERMINATE");
  await clock.advance(60000);
  void show("B");
  await clock.advance(2000);
  void show("C");
  await clock.advance(2999);
  expect([gone, app.snackbar.visible, app.snackbar.options.message]).toEqual([["A", "B"], true, "C"]);
  await clock.advance(1);
  expect([gone, app.snackbar.visible]).toEqual([["A", "B", "C"], false]);
});

test("information goes by itself, a long text later than a short one", async () => {
  const { app, clock } = new World();
  app.toasts.info("Pré-login", "Aviso");
  app.toasts.info("Pós-login", "Leia com atenção. ".repeat(10));
  await clock.advance(5000);
  expect(app.toasts.shown.map(({ title }) => title)).toEqual(["Pós-login"]);
  await clock.advance(10000);
  expect(app.toasts.shown).toEqual([]);
});
