/** Runtime permissions of the device, by the names the system gives them. */
export interface Permissions {
  hasAll(names: string[]): Promise<boolean>;
  requestAll(names: string[]): Promise<boolean>;
}
