import { expect, test } from "vitest";
import { popupOf, tap } from "../../../sandbox/operator";
import { World } from "../../../sandbox/world";
import { DocumentEntry } from "./DocumentEntry";

test.each([
  ["CPF", "5299822472", "partial"],
  ["CPF", "52998224725", "valid"],
  ["CPF", "52998224726", "wrong"],
  ["CPF", "529.982.247-25", "valid"],
  ["CNPJ", "11444777000161", "valid"],
  ["CNPJ", "11.444.777/0001-61", "valid"],
  ["CNPJ", "11444777000162", "wrong"],
  ["PASSPORT", "FH25", "partial"],
  ["PASSPORT", "FH254", "valid"],
  ["RNE", " ", "partial"],
  ["RNE", "V123", "valid"],
  ["OTHER", "52998224725", "valid"],
])("as a %s, %s is %s", (type, text, state) => {
  expect(new DocumentEntry(new World().app, type, text).state).toBe(state);
});

test("a wrong one is told, and is there until its reader decides; another type is another document", async () => {
  const { app } = new World();
  const entry = new DocumentEntry(app);
  const changed = entry.change("52998224726");
  expect(popupOf(app).request.message).toBe("CPF inválido");
  await tap(app, "OK");
  await changed;
  expect(entry.text).toBe("52998224726");
  entry.type = "CNPJ";
  expect(entry.text).toBe("");
});
