// Scheme, login, host, path and query. WebViews don't agree on how to take apart a link with a scheme of its own.
const PARTS = /^(?:([^:/?#]*):)?(?:\/\/(?:([^/?#]*)@)?([^:/?#]*)[^/?#]*)?([^?#]*)(?:\?([^#]*))?/;

/**
 * By what another app leaves an order of its system to this one, and to an operator:
 * `nervatolmo://USER:PASSWORD@quor/orderretrieval?storeNumber=0012&externalOrderNumber=7001`
 */
export class ExternalLink {
  readonly scheme: string;
  readonly username: string;
  readonly password: string;
  readonly host: string;
  readonly path: string;
  readonly query: string;
  readonly storeNumber: string;
  readonly externalOrderNumber: string;

  constructor(private readonly text: string) {
    const [, scheme = "", login = "", host = "", path = "", query = ""] = PARTS.exec(text) ?? [];
    const [username = "", ...password] = login.split(":");
    const numbers = new URLSearchParams(query);
    this.scheme = scheme;
    this.username = decoded(username);
    this.password = decoded(password.join(":"));
    this.host = host;
    this.path = path;
    this.query = query;
    this.storeNumber = numbers.get("storeNumber") ?? "";
    this.externalOrderNumber = numbers.get("externalOrderNumber") ?? "";
  }

  /** For the log: however the link is written, what may be its password is not there. */
  toString(): string {
    return this.text.replace(/:(?!\/\/).*@/s, ":*****@");
  }
}

/** A lone "%" stands for itself. */
function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
