const screens = import.meta.glob(["../src/views/**/*.tsx", "../src/*/**/*Ctrl*.ts", "!../src/**/*.test.ts"]);

/** Loads the code of all screens: the clock of a test or a random day doesn't wait for it. */
export async function loadScreens(): Promise<void> {
  await Promise.all(Object.values(screens).map((load) => load()));
}
