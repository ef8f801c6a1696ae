import "fake-indexeddb/auto";
import { expect, test } from "vitest";
import { openIndexedDbLogs } from "./indexedDbLogs";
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

test("logs grow line by line, each under its name", async () => {
  const logs = await openIndexedDbLogs("shop-logs");
  await Promise.all([logs.append("monday", "1"), logs.append("tuesday", "x"), logs.append("monday", "2")]);
  expect(await logs.read("monday")).toBe("12");
  expect(await logs.names()).toEqual(["monday", "tuesday"]);
  await logs.remove("monday");
  expect(await logs.names()).toEqual(["tuesday"]);
  expect(await logs.read("monday")).toBe("");
});
