import type { StateDefinition } from "./StateDefinition";

const rows: StateDefinition[] = [{ name: "login", view: "views/login", controller: "LoginCtrl" }];

/** Every screen of the system by its name. */
export const states: ReadonlyMap<string, StateDefinition> = new Map(rows.map((row) => [row.name, row]));
