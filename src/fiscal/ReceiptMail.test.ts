import { beforeEach, expect, test } from "vitest";
import { tokenOf } from "../../sandbox/backOffice/integrity";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { disturb } from "../../sandbox/steer";
import { World } from "../../sandbox/world";
import { MailRequest } from "../foundation/MailService";
import { type MailHabits, ReceiptMail } from "./ReceiptMail";

let world: World;
let mails: string[];
let mail: ReceiptMail;
beforeEach(() => {
  world = new World();
  void world.store.set("id_token", tokenOf("operador"));
  world.app.configService.config.quorwebservices = { host: "retaguarda", port: 8443, secure: true };
  mails = ["ana@loja.com.br"];
  open();
});

function open(habits?: MailHabits, docURL = "https://loja/nota.pdf"): void {
  world.app.popups.closeAll();
  mail = new ReceiptMail(world.app, mails, () => Object.assign(new MailRequest(), { docURL }), habits);
}

async function send(): Promise<string> {
  void mail.send();
  await settled();
  return `${popupOf(world.app).request.message}`;
}

test.each([
  ["ana@exemplo", "Endereço de email inválido!"],
  ["ana.@exemplo.com", "Endereço de email inválido!"],
  ["Ana ana@exemplo.com", "Endereço de email inválido!"],
  ["ana", "Endereço de email inválido!"],
  ["ana@loja.com.br", "Endereço de email já inserido!"],
])("%s is refused with: %s", (typed, message) => {
  mail.entry.type(typed);
  mail.add();
  expect(popupOf(world.app).request).toMatchObject({ title: "Erro", message });
  expect([mail.entry.typed, mails]).toEqual([typed, ["ana@loja.com.br"]]);
});

test("the receipts go once to the addresses that the operator leaves on the list, however fast he taps", async () => {
  mail.entry.type("Ana@loja.com.br");
  mail.add();
  mail.remove("ana@loja.com.br");
  mail.remove("ana@loja.com.br");
  expect([mail.entry.typed, mails]).toEqual(["", ["Ana@loja.com.br"]]);

  void mail.send();
  expect(await send()).toBe("Email enviado!");
  await tap(world.app, "OK");
  expect([world.app.popups.layers, world.backOffice.data.mails.length]).toEqual([[], 1]);
});

test("nobody types an address for a document that can only be printed", () => {
  open({}, "");
  expect(world.app.popups.layers).toHaveLength(1);
  expect(popupOf(world.app).request.message).toContain("só impresso");
});

test("after a failure the window stays, with its list", async () => {
  await disturb(world, { path: "/v1/email/send", status: 500 });
  expect(await send()).toBe("Ocorreu um erro ao tentar enviar comprovante por email!");
  await tap(world.app, "OK");
  expect([world.app.popups.layers.length, mails]).toEqual([1, ["ana@loja.com.br"]]);
});

test("where sending takes along what is typed, an address is enough, and a wrong one stops no other", async () => {
  let times = 0;
  open({ addsTyped: true, sent: () => times++ });
  mails.length = 0;
  expect([mail.canSend, await send()]).toEqual([true, "Informe ao menos um e-mail válido para o envio"]);
  await tap(world.app, "OK");

  mail.entry.type("Ana Souza <ana@exemplo.com>");
  expect(await send()).toBe("Email enviado!");
  await tap(world.app, "OK");
  // The operator reads this error first, because "Email enviado!" already leads to the next sale.
  mail.entry.type("bia@");
  expect([await send(), world.backOffice.data.mails.length]).toEqual(["Endereço de email inválido!", 1]);
  await tap(world.app, "OK");
  expect(popupOf(world.app).request.message).toBe("Email enviado!");
  await tap(world.app, "OK");

  expect(world.backOffice.data.mails.map(({ destinations }) => destinations)).toEqual([
    ["Ana Souza <ana@exemplo.com>"],
    ["Ana Souza <ana@exemplo.com>"],
  ]);
  expect([times, mail.entry.typed]).toEqual([2, "bia@"]);
});
