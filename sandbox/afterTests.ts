import { afterAll, vi } from "vitest";

// A screen may still be on its way when its test ends. The next file would wait for ever for what it was importing.
afterAll(() => vi.dynamicImportSettled());
