import "fake-indexeddb/auto";
import { deleteDB } from "idb";
import { expect, test, vi } from "vitest";
import { indexedDbLogs } from "./indexedDbLogs";
import { openIndexedDbStore } from "./indexedDbStore";

test("texts are there at once, and after the page was loaded again", async () => {
  const store = await openIndexedDbStore("shop");
  const writes = [
    store.set("nsuStorage", "1"),
    store.set("nsuStorage", "2"),
    store.set("gone", "x"),
    store.remove("gone"),
  ];
  expect(store.get("nsuStorage")).toBe("2");
  expect(store.keys()).toEqual(["nsuStorage"]);
  await Promise.all(writes);

  const reloaded = await openIndexedDbStore("shop");
  expect(reloaded.get("nsuStorage")).toBe("2");
  expect(reloaded.keys()).toEqual(["nsuStorage"]);
});

test("when the browser closes the databases, as on a full disk, they are opened anew and miss nothing", async () => {
  const open = vi.spyOn(indexedDB, "open");
  const store = await openIndexedDbStore("closed");
  const logs = indexedDbLogs("closed-logs");
  await Promise.all([store.set("payments", "1"), store.set("gone", "x"), logs.append("monday", "1")]);
  for (const { value } of open.mock.results) value.result.close();
  await deleteDB("closed");

  await Promise.all([store.set("nsuStorage", "2"), store.remove("gone")]);
  const reloaded = await openIndexedDbStore("closed");
  expect(reloaded.keys().sort()).toEqual(["nsuStorage", "payments"]);
  await expect(logs.append("monday", "2")).rejects.toThrow();
  await logs.append("monday", "3");
  expect(await logs.read("monday")).toBe("13");
});

test("logs grow line by line, each under its name", async () => {
  const logs = indexedDbLogs("shop-logs");
  await Promise.all([logs.append("monday", "1"), logs.append("tuesday", "x"), logs.append("monday", "2")]);
  expect(await logs.read("monday")).toBe("12");
  expect(await logs.names()).toEqual(["monday", "tuesday"]);
  await logs.remove("monday");
  expect(await logs.names()).toEqual(["tuesday"]);
  expect(await logs.read("monday")).toBe("");
});
