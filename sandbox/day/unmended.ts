/**
 * Faults of the app that are known and not mended yet, each with the settings that keep the day away from it. Whoever mends
 * one takes its line out: from then on the day looks there, too.
 */
export const unmended: Record<string, Record<string, unknown>> = {};
