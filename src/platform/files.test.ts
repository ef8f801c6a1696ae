import "fake-indexeddb/auto";
import "../../sandbox/devices/shellInNode";
import { Directory } from "@capacitor/filesystem";
import { expect, test } from "vitest";
import { openIndexedDbFiles } from "../../sandbox/devices/indexedDbFiles";
import { MemoryFiles } from "../../sandbox/devices/memoryFiles";
import { deviceFiles } from "./capacitor/deviceFiles";
import { FileNotFoundError } from "./files";

const ROOT = "/storage/emulated/0/";

test.each([
  ["the simulated device", new MemoryFiles()],
  ["the device that a browser plays", await openIndexedDbFiles("files")],
  ["the device's plugin", deviceFiles(Directory.ExternalStorage, ROOT)],
])("%s keeps files alike", async (_, files) => {
  const folder = `${ROOT}Quor/bin`;
  await files.makeFolder(folder);
  await files.makeFolder(`${folder}/`);
  expect(await files.exists(`${folder}/`)).toBe(true);

  const path = `${folder}/text.dat`;
  expect(await files.exists(path)).toBe(false);
  for (const operation of ["readText", "readBytes", "remove", "size"] as const)
    await expect(files[operation](path)).rejects.toThrow(FileNotFoundError);
  await expect(files.move(path, `${path}2`)).rejects.toThrow(FileNotFoundError);

  for (const operation of ["write", "append"] as const) {
    await files[operation](`${ROOT}${operation}/deleted/text`, "new");
    expect(await files.readText(`${ROOT}${operation}/deleted/text`)).toBe("new");
  }

  await files.append(path, "Ação");
  await files.append(path, "!");
  expect(await files.readText(path)).toBe("Ação!");
  await files.write(path, "old");
  await files.write(`${folder}/bytes`, new Uint8Array([0, 200, 255]));
  await files.append(`${folder}/bytes`, new Uint8Array([7]));
  expect([...(await files.readBytes(`${folder}/bytes`))]).toEqual([0, 200, 255, 7]);
  expect(await files.size(path)).toBe(3);
  expect((await files.list(folder)).sort()).toEqual(["bytes", "text.dat"]);

  await files.move(`${folder}/bytes`, path);
  expect((await files.readBytes(path)).length).toBe(4);
  expect(await files.list(folder)).toEqual(["text.dat"]);
});

test("the device that a browser plays has its files again after the page was loaded anew", async () => {
  const files = await openIndexedDbFiles("reloaded");
  await files.makeFolder(`${ROOT}logs`);
  for (const text of ["1", "2"]) await files.append(`${ROOT}logs/a`, text);
  await files.write(`${ROOT}old`, "new");
  await files.move(`${ROOT}old`, `${ROOT}moved`);
  await files.remove(`${ROOT}moved`);

  const reloaded = await openIndexedDbFiles("reloaded");
  expect(await reloaded.readText(`${ROOT}logs/a`)).toBe("12");
  expect(await reloaded.list(ROOT)).toEqual(["logs"]);
});
