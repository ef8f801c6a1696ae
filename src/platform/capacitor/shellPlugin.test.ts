import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { pluginHeaders } from "../../../sandbox/devices/androidShell";
import { World } from "../../../sandbox/world";

const MAIN = "shell/android/src/main";
const plugin = readFileSync(`${MAIN}/java/br/com/quor/nervatolmo/shell/ShellPlugin.java`, "utf8");
const manifest = readFileSync(`${MAIN}/AndroidManifest.xml`, "utf8");
const page = readFileSync("src/platform/capacitor/shellPlugin.ts", "utf8");

const found = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, name]) => name).sort();

test("the shell's plugin, the page and the simulated shell have the same operations", () => {
  const inherited = ["checkPermissions", "requestPermissions"];
  const operations = [...found(plugin, /@PluginMethod.*\s+public void (\w+)/g), ...inherited].sort();
  expect(found(page, /^ {2}(\w+)\(/gm)).toEqual(operations);

  const simulated = pluginHeaders.find(({ name }) => name === "Shell")?.methods ?? [];
  const callbacks = simulated.filter(({ rtype }) => rtype === "callback").map(({ name }) => name);
  expect(simulated.map(({ name }) => name).sort()).toEqual(operations);
  expect(callbacks).toEqual(found(plugin, /RETURN_CALLBACK\)\s+public void (\w+)/g));
});

test.each([
  { osVersion: "11", added: [] },
  { osVersion: "12", added: ["BLUETOOTH_CONNECT", "BLUETOOTH_SCAN"] },
])("the shell can grant all that the app asks Android $osVersion for", async ({ osVersion, added }) => {
  const { app, device, permissions } = new World("Android");
  device.osVersion = osVersion;
  await app.startUp.run();
  const [asked = []] = permissions.asked;
  expect(asked).toContain("CAMERA");
  expect(found(plugin, /alias = "(\w+)"/g)).toEqual(expect.arrayContaining(asked));
  // Android grants what it adds to the manifest by itself.
  const declared = found(manifest, /uses-permission android:name="android\.permission\.(\w+)"/g);
  expect(asked.filter((name) => !declared.includes(name)).sort()).toEqual(added);
});
