import { beforeEach, expect, test } from "vitest";
import { tokenOf } from "../../sandbox/backOffice/integrity";
import { popupOf, tap } from "../../sandbox/operator";
import { World } from "../../sandbox/world";
import { MailRequest } from "../foundation/MailService";
import { ReceiptMail } from "./ReceiptMail";

let world: World;
let mails: string[];
let mail: ReceiptMail;
beforeEach(() => {
  world = new World();
  void world.store.set("id_token", tokenOf("operador"));
  world.app.configService.config.quorwebservices = { host: "retaguarda", port: 8443, secure: true };
  mails = ["ana@loja.com.br"];
  mail = new ReceiptMail(world.app, mails, () => new MailRequest());
});

test.each([
  ["ana@exemplo", "Endereço de email inválido!"],
  ["ana.@exemplo.com", "Endereço de email inválido!"],
  ["ana", "Endereço de email inválido!"],
  ["ana@loja.com.br", "Endereço de email já inserido!"],
])("%s is refused with: %s", (typed, message) => {
  mail.typed = typed;
  mail.add();
  expect(popupOf(world.app).request).toMatchObject({ title: "Erro", message });
  expect([mail.typed, mails]).toEqual([typed, ["ana@loja.com.br"]]);
});

test("the receipts go to the addresses that the operator leaves on the list", async () => {
  mail.typed = "Ana@loja.com.br";
  mail.add();
  mail.remove("ana@loja.com.br");
  expect([mail.typed, mails]).toEqual(["", ["Ana@loja.com.br"]]);

  await mail.send();
  expect(popupOf(world.app).request.message).toBe("Email enviado!");
  await tap(world.app, "OK");
  expect(world.app.popups.layers).toEqual([]);
});

test("after a failure the window stays, with its list", async () => {
  mails.length = 0;
  await mail.send();
  expect(popupOf(world.app).request.message).toBe("Ocorreu um erro ao tentar enviar comprovante por email!");
  await tap(world.app, "OK");
  expect(world.app.popups.layers).toHaveLength(1);
});
