import { execFileSync } from "node:child_process";
import { existsSync, mkdtempSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { resolve } from "node:path";
import type { LaunchOptions } from "@playwright/test";

/**
 * Tells Playwright which browser to start: the one that CHROME_PATH names, else the one that comes with the npm
 * packages. That one runs only on Linux (x64); elsewhere Playwright takes the installed Chrome, or says how to get it.
 */
export function findBrowser(folder = "node_modules"): LaunchOptions {
  // Without this setting the browser writes into its environment while other threads read it, and crashes now and then.
  process.env.FC_FONTATIONS ??= "1";
  if (process.env.CHROME_PATH) return { executablePath: process.env.CHROME_PATH };
  if (process.platform !== "linux" || process.arch !== "x64") return { channel: "chrome" };

  const browser = resolve(folder, ".browser");
  if (!existsSync(browser)) unpack(browser);
  // Bare machines lack some libraries and fonts that the browser needs. Its package brings them.
  if (!hasLibrary("libnss3.so")) {
    process.env.LD_LIBRARY_PATH = `${browser}/al2023/lib:${process.env.LD_LIBRARY_PATH ?? ""}`;
    process.env.FONTCONFIG_PATH ??= `${browser}/fonts`;
  }
  return { executablePath: `${browser}/chromium` };
}

/** Unpacks the browser, and gives the folder its name at the end: an interrupted run leaves no half browser behind. */
function unpack(folder: string): void {
  const begun = mkdtempSync(`${folder}-`);
  // The package unpacks into the folder for temporary files. It adds its libraries only where it finds this service.
  const env = { ...process.env, TMPDIR: begun, AWS_EXECUTION_ENV: "AWS_Lambda_nodejs20.x" };
  const program = 'import chromium from "@sparticuz/chromium"; await chromium.executablePath();';
  execFileSync(process.execPath, ["--input-type=module", "--eval", program], { env, stdio: "inherit" });
  const fonts = `${begun}/fonts/fonts.conf`;
  writeFileSync(fonts, readFileSync(fonts, "utf8").replaceAll("/tmp/fonts", `${folder}/fonts`));
  try {
    renameSync(begun, folder);
  } catch (failure) {
    rmSync(begun, { recursive: true });
    // Another run may have unpacked it meanwhile.
    if (!existsSync(folder)) throw failure;
  }
}

function hasLibrary(name: string): boolean {
  try {
    return execFileSync("ldconfig", ["-p"], { encoding: "utf8" }).includes(name);
  } catch {
    return false;
  }
}
