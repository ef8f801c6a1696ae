import { execFileSync } from "node:child_process";

/** The browser of the journeys: CHROME_PATH, or the one that comes with the packages. */
export async function browserPath(): Promise<string> {
  if (process.env.CHROME_PATH) return process.env.CHROME_PATH;
  // Bare machines lack a few libraries that the packaged browser needs; it unpacks its own when told so.
  if (!hasLibrary("libnss3.so")) process.env.AWS_EXECUTION_ENV ??= "AWS_Lambda_nodejs20.x";
  const { default: chromium } = await import("@sparticuz/chromium");
  return chromium.executablePath();
}

function hasLibrary(name: string): boolean {
  try {
    return execFileSync("ldconfig", ["-p"], { encoding: "utf8" }).includes(name);
  } catch {
    return false;
  }
}
