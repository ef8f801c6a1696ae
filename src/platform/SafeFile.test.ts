import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { Life } from "../../sandbox/devices/life";
import { MemoryFiles } from "../../sandbox/devices/memoryFiles";
import { SafeFile } from "./SafeFile";

const FOLDER = "/storage/emulated/0";
const PATH = `${FOLDER}/record.dat`;

function open(files: MemoryFiles) {
  const damage: string[] = [];
  const file = new SafeFile(files, PATH, (message) => damage.push(message));
  const record = (number: number) => () => JSON.stringify({ number });
  return {
    file,
    damage,
    write: (number: number) => file.write(record(number)),
    read: () => file.read(JSON.parse),
  };
}

test("a process that dies at any write leaves the old content or the new, and the next one writes on", async () => {
  const outcomes = new Set<number>();
  for (let steps = 0, alive = false; !alive; steps++) {
    const life = new Life();
    const files = new MemoryFiles(life);
    const { write } = open(files);
    await write(1);
    await write(2);
    life.stepsLeft = steps;
    void write(3);
    await settled();
    alive = !life.over;

    const next = open(files.afterRestart(new Life()));
    const { number } = await next.read();
    outcomes.add(number);
    expect(next.damage).toEqual([]);
    await next.write(4);
    expect(await next.read()).toEqual({ number: 4 });
  }
  expect([...outcomes]).toEqual([2, 3]);
});

test("a first write that dies leaves nothing or the whole content", async () => {
  for (let steps = 0; steps < 4; steps++) {
    const life = new Life();
    const files = new MemoryFiles(life);
    life.stepsLeft = steps;
    void open(files).write(1);
    await settled();
    const next = open(files.afterRestart(new Life()));
    expect([undefined, { number: 1 }]).toContainEqual(await next.read());
    expect(next.damage).toEqual([]);
  }
});

test("writes run one at a time, and those that wait become one that writes the latest state", async () => {
  const files = new MemoryFiles();
  const { file, read } = open(files);
  const written: number[] = [];
  const state = { number: 0 };
  const save = () =>
    file.write(() => {
      written.push(state.number);
      return JSON.stringify(state);
    });
  const saves = [save(), save()];
  state.number = 1;
  await Promise.resolve().then(() => saves.push(save(), save()));
  state.number = 2;
  await Promise.all(saves);
  expect(written.length).toBeLessThan(4);
  expect(written.at(-1)).toBe(2);
  expect(await read()).toEqual({ number: 2 });
});

test("a failed write fails its callers and leaves the content; the next write works", async () => {
  const files = new MemoryFiles();
  const { file, read, write } = open(files);
  await write(1);
  await expect(
    file.write(() => {
      throw new Error("no text");
    }),
  ).rejects.toThrow("no text");
  expect(await read()).toEqual({ number: 1 });
  await write(2);
  expect(await read()).toEqual({ number: 2 });

  const { exists } = files;
  files.exists = () => Promise.reject(new Error("disk error"));
  await expect(write(3)).rejects.toThrow("disk error");
  files.exists = exists;
  await write(4);
  expect(await read()).toEqual({ number: 4 });
});

test("on a full device the copy before the last makes room for what is new", async () => {
  const files = new MemoryFiles();
  const { read, write } = open(files);
  await write(1);
  await write(2);
  const writeFile = files.write.bind(files);
  const room = files.files.size;
  files.write = (path, content) =>
    files.files.size < room ? writeFile(path, content) : Promise.reject(new Error("no room"));
  for (const number of [3, 4]) {
    await write(number);
    expect(await read()).toEqual({ number });
  }
});

test("damaged content is kept aside and the content before it takes its place", async () => {
  const files = new MemoryFiles();
  const { damage, write, read } = open(files);
  await write(1);
  await write(2);
  await files.write(PATH, "{");
  expect(await read()).toEqual({ number: 1 });
  expect(damage).toHaveLength(1);
  expect(await files.readText(`${FOLDER}/record.damaged1`)).toBe("{");
});

test("what one build can't read stays for the other, until there is something new", async () => {
  const files = new MemoryFiles();
  const { write, read } = open(files);
  await write(1);
  await write(2);
  const other = open(files);
  const unreadable = () =>
    other.file.read(() => {
      throw new Error("another key");
    });
  await expect(unreadable()).rejects.toThrow("another key");
  await expect(unreadable()).rejects.toThrow("another key");
  expect(await read()).toEqual({ number: 2 });

  await other.write(3);
  expect(await other.read()).toEqual({ number: 3 });
  expect(await files.readText(`${FOLDER}/record.damaged1`)).toBe('{"number":2}');
  // An older state must not come back in the place of the new one.
  await files.write(PATH, "");
  await expect(read()).rejects.toThrow(SyntaxError);
});

test("a file that somebody deleted stays deleted", async () => {
  const files = new MemoryFiles();
  const { write, read, file } = open(files);
  await write(1);
  await write(2);
  await files.remove(PATH);
  expect(await file.exists()).toBe(false);
  expect(await read()).toBeUndefined();
  expect(await open(files).read()).toBeUndefined();
});
