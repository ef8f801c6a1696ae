import { afterAll, vi } from "vitest";

// A screen may still be loading when its test ends. Unless it is waited for, the next test file hangs.
afterAll(() => vi.dynamicImportSettled());
