import type { App } from "../app";

export interface CurrentUser {
  username?: string;
  id?: string;
  name?: string;
  document?: string;
  permissions?: string[];
  role?: { code?: string };
}

/** The signed-in operator, what he may do, and who may allow the rest. */
export class UserService {
  currentUser: CurrentUser = {};

  constructor(protected readonly app: App) {}

  isAuthenticated(): boolean {
    return Boolean(this.currentUser.username);
  }
  operatorCode(): string | undefined {
    return this.currentUser.id || this.currentUser.username;
  }
  operatorName(): string | undefined {
    return this.currentUser.name;
  }
  async logout(_askBackOffice: boolean): Promise<void> {}
}
