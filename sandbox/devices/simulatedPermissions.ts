import type { Permissions } from "../../src/platform/permissions";

/** Runtime permissions and the operator who is asked for them. */
export class SimulatedPermissions implements Permissions {
  readonly keeps = ["granted"];
  granted: string[] = [];
  readonly asked: string[][] = [];
  operatorAgrees = true;

  async hasAll(names: string[]): Promise<boolean> {
    return names.every((name) => this.granted.includes(name));
  }
  async requestAll(names: string[]): Promise<boolean> {
    this.asked.push(names);
    if (this.operatorAgrees) this.granted.push(...names);
    return this.operatorAgrees;
  }
}
