// Takes a link apart: scheme, login, host, path and query. It doesn't use `URL`, because WebViews disagree on links
// with a scheme of their own.
const PARTS = /^(?:([^:/?#]*):)?(?:\/\/(?:([^/?#]*)@)?([^:/?#]*)[^/?#]*)?([^?#]*)(?:\?([^#]*))?/;

/**
 * A link by which another app opens this one, signs an operator in, and hands over an order of its own system:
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

  /** The link as text for the log. It hides everything that may be the password, even in a malformed link. */
  toString(): string {
    return this.text.replace(/:(?!\/\/).*@/s, ":*****@");
  }
}

/** Decodes the text. A text with a lone "%" can't be decoded and stays as it is. */
function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
