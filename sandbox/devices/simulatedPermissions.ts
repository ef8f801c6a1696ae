import type { Permissions } from "../../src/platform/permissions";

/** Runtime permissions and the operator who is asked for them. */
export class SimulatedPermissions implements Permissions {
  readonly granted = new Set<string>();
  readonly asked: string[][] = [];
  operatorAgrees = true;

  async hasAll(names: string[]): Promise<boolean> {
    return names.every((name) => this.granted.has(name));
  }
  async requestAll(names: string[]): Promise<boolean> {
    this.asked.push(names);
    if (this.operatorAgrees) for (const name of names) this.granted.add(name);
    return this.operatorAgrees;
  }
}
