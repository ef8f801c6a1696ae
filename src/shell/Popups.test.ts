import { expect, test } from "vitest";
import { popupOf } from "../../sandbox/operator";
import { World } from "../../sandbox/world";
import { PasswordChange } from "./login/PasswordChange";
import { marked, type RichText, text } from "./text";

test("popups lie on each other, and each settles once", async () => {
  const { app } = new World();
  const first = app.popups.show<number>({ title: "A", buttons: [{ text: "1", answer: 1 }] });
  const second = app.popups.show<number>({ title: "B", buttons: [] });
  expect(popupOf(app).request.title).toBe("B");
  second.close(2);
  second.close(3);
  const popup = popupOf(app);
  expect(popup.request.title).toBe("A");
  for (const button of popup.request.buttons) app.popups.tap(popup, button);
  expect([await first, await second]).toEqual([1, 2]);
});

test("a second tap on a popup that is already gone does nothing", () => {
  const { app } = new World();
  let taps = 0;
  const pay = () => ({ answer: taps++ });
  app.popups.show({ title: "Pagar", buttons: [{ text: "OK", onTap: pay }] });
  const popup = popupOf(app);
  for (const button of [...popup.request.buttons, ...popup.request.buttons]) app.popups.tap(popup, button);
  expect(taps).toBe(1);
});

test("Escape taps the button that cancels, wherever it stands, or the only one", async () => {
  const { app } = new World();
  const buttons = ["Remover", "Alterar", "OK"].map((text) => ({ text, answer: text, cancel: text === "OK" }));
  const answers = [buttons, buttons.slice(0, 1), buttons.slice(0, 2)].map((some) => {
    const popup = app.popups.show<string>({ title: "Vendedor", buttons: some });
    app.popups.cancel(popupOf(app));
    return popup;
  });
  expect(await Promise.all(answers.slice(0, 2))).toEqual(["OK", "Remover"]);
  expect(app.popups.layers).toHaveLength(1);
});

test("two quick taps open one window, which its own button closes", async () => {
  const { app } = new World();
  const change = new PasswordChange(app);
  change.openPwdChangeModal();
  change.openPwdChangeModal();
  change.closePwdChangeModal();
  expect(app.popups.layers).toEqual([]);
});

test("closing all leaves the overlay of what is still running", async () => {
  const { app } = new World();
  let finish = () => {};
  const work = app.busy.during("Autorizando...", new Promise<void>((resolve) => (finish = resolve)));
  const window = app.popups.slideUp("views/config", {});
  app.popups.closeAll();
  expect([await window, app.busy.text]).toEqual([undefined, "Autorizando..."]);
  finish();
  await work;
  expect(app.popups.layers).toEqual([]);
});

test("the newest work gives the overlay its text, and a failed one leaves it too", async () => {
  const { app } = new World();
  let step = "Pedido";
  void app.busy.during(() => step, new Promise(() => {}));
  step = "Venda";
  await expect(app.busy.during("Reserva", () => Promise.reject(new Error("não")))).rejects.toThrow("não");
  expect(app.busy.text).toBe("Venda");
});

test("of the back office's markup only line breaks and bold words count", () => {
  const notice = marked("Inventário <B>hoje</B>,<br/>às 18h<img src=x onerror=alert(1)>") as RichText;
  expect(notice.runs.filter((run) => run.text)).toEqual([
    { text: "Inventário ", bold: false },
    { text: "hoje", bold: true },
    { text: ",\nàs 18h<img src=x onerror=alert(1)>", bold: false },
  ]);
});

test("what is put into a text is only text", () => {
  const code = "<b>1</b><br>";
  expect(text`Produto não encontrado!<br/>Código: <b>${code}</b>!`.runs.filter((run) => run.text)).toEqual([
    { text: "Produto não encontrado!\nCódigo: ", bold: false },
    { text: code, bold: true },
    { text: "!", bold: false },
  ]);
});
