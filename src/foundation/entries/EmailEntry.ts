import type { App } from "../../app";

const EMAIL =
  /^[\w.!#$%&'*+/=?^`{|}~-]+@[a-z0-9]([a-z0-9-]{0,61}[a-z0-9])?(\.[a-z0-9]([a-z0-9-]{0,61}[a-z0-9])?)*$/i;

/** Whether the text is an address by the rule of e-mail fields in a browser. */
export function isEmail(text: string): boolean {
  return EMAIL.test(text);
}

/** An e-mail address while the operator types it. It suggests the store's usual domains. */
export class EmailEntry {
  typed: string;
  suggestions: string[] = [];
  private readonly domains: string[];

  /** The back office may send null for a person without an address. */
  constructor(app: App, typed?: string | null) {
    this.typed = typed ?? "";
    const domains = app.configService.config.business.email_autocomplete_domain_list;
    // The first part of a domain has 2 to 26 characters, and not only digits.
    this.domains = domains.filter((domain) => /^(?!\d+\.)\w[\w-]{0,24}\w\./.test(domain));
  }

  /** The address; nothing while it is incomplete. */
  get defaultEmail(): string | undefined {
    const address = this.typed.trim();
    return isEmail(address) ? address : undefined;
  }

  /** Whether there is a text that is no address. */
  get isWrong(): boolean {
    return this.typed.trim() !== "" && this.defaultEmail === undefined;
  }

  get implausible(): boolean {
    return !/[\w-].@[^$#<>?]+\.\w{2,}/.test(this.typed.replace(/\s/g, ""));
  }

  type(text: string): void {
    this.typed = text;
    const [name = "", domain] = text.split("@");
    this.suggestions =
      domain === undefined
        ? []
        : this.domains.map((each) => `${name.toLowerCase()}@${each}`).filter((each) => each.startsWith(text));
  }

  choose(suggestion: string): void {
    this.typed = suggestion;
    this.suggestions = [];
  }

  leave(): void {
    this.suggestions = [];
  }
}
