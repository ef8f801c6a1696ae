import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { Life } from "../../sandbox/devices/life";
import { MemoryFiles } from "../../sandbox/devices/memoryFiles";
import { openTextFiles } from "./textFiles";

const FOLDER = "/storage/emulated/0/texts/";

test("texts are there at once and after a restart, under any key", async () => {
  const files = new MemoryFiles();
  const store = await openTextFiles(files, FOLDER);
  const writes = [
    store.set("PAF-2027/03.zip", "á"),
    store.set("id_token", "old"),
    store.remove("id_token"),
    store.set("id_token", "new"),
    store.set("gone", ""),
    store.remove("gone"),
  ];
  expect(store.get("id_token")).toBe("new");
  await Promise.all(writes);
  const reopened = await openTextFiles(files, FOLDER);
  expect(reopened.keys().sort()).toEqual(["PAF-2027/03.zip", "id_token"]);
  expect(reopened.get("id_token")).toBe("new");
  expect(reopened.get("PAF-2027/03.zip")).toBe("á");
});

test("a process that dies at any write leaves the old text or the new", async () => {
  for (let steps = 0, alive = false; !alive; steps++) {
    const life = new Life();
    const files = new MemoryFiles(life);
    const store = await openTextFiles(files, FOLDER);
    await store.set("payments", "old");
    life.stepsLeft = steps;
    void store.set("payments", "new");
    await settled();
    alive = !life.over;
    const reopened = await openTextFiles(files.afterRestart(new Life()), FOLDER);
    expect(alive ? ["new"] : ["old", "new"]).toContain(reopened.get("payments"));
  }
});
