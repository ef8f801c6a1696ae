import { expect, test } from "vitest";
import { World } from "../../../sandbox/world";
import { EmailEntry } from "./EmailEntry";

const domains = ["gmail.com", "uol.com.br", "globo.com", "123.com", "x.com"];

function typed(text: string): EmailEntry {
  const { app } = new World();
  app.configService.config.business.email_autocomplete_domain_list = domains;
  const entry = new EmailEntry(app);
  entry.type(text);
  return entry;
}

test.each([
  ["ana", []],
  ["ana@", ["ana@gmail.com", "ana@uol.com.br", "ana@globo.com"]],
  ["ana@g", ["ana@gmail.com", "ana@globo.com"]],
  ["Ana@g", []],
  ["ana@gmail.com.", []],
])("%s is completed by %j", (text, suggestions) => {
  expect(typed(text).suggestions).toEqual(suggestions);
});

test.each([
  ["ana@uol.com.br", "ana@uol.com.br", false],
  ["Ana@loja", "Ana@loja", true],
  ["ana@", undefined, true],
  ["a@uol.com.br", "a@uol.com.br", true],
  ["", undefined, true],
])("'%s' gives the address %s; implausible: %s", (text, address, implausible) => {
  const entry = typed(text);
  expect([entry.defaultEmail, entry.implausible]).toEqual([address, implausible]);
});

test("a chosen suggestion is the address, and the list closes", () => {
  const entry = typed("ana@u");
  entry.choose("ana@uol.com.br");
  expect([entry.defaultEmail, entry.suggestions]).toEqual(["ana@uol.com.br", []]);
});
