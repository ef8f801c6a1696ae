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

test.each([
  [1, 5000],
  [5, 7000],
  [500, 10_000],
])("information of %i sentences goes after %i ms", async (sentences, time) => {
  const { app, clock } = new World();
  app.toasts.info("Pré-login", "Aviso");
  await clock.advance(1000);
  app.toasts.info("Pós-login", "Leia isto com calma.".repeat(sentences));
  await clock.advance(time - 1);
  expect(app.toasts.shown?.title).toBe("Pós-login");
  await clock.advance(1);
  expect(app.toasts.shown).toBeUndefined();
});
