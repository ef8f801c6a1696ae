import { createDecipheriv, createHmac } from "node:crypto";

/** The app has the same key: it signs its calls, and checks our signatures. */
const INTEGRITY_KEY = "Quor-Halvix-2027";

const hmac = (text: string, key = INTEGRITY_KEY) =>
  createHmac("sha512", key).update(text, "utf8").digest("hex");

/** The signature that the app demands of every answer that is a record or a list. */
export const answerKey = (body: string) => hmac(body).toUpperCase();

/** Checks a call's integrity headers. Returns what is wrong with them, if anything. */
export function integrityFault(request: Request, body: string): string | undefined {
  const header = (name: string) => request.headers.get(name) ?? "";

  if (signsBody(request, body) && header("Message-Key") !== hmac(body))
    return wrong("Message-Key", header("Message-Key"), "não confere com o corpo recebido");

  const keys = signedAddresses(request.url).map((address) => hmac(address.toLowerCase()));
  if (!keys.includes(header("Request-Key")))
    return wrong("Request-Key", header("Request-Key"), `não confere com o endereço ${request.url}`);

  const { currentDate, version } = applicationData(header("Application-Data"));
  if (!version || Number.isNaN(Date.parse(String(currentDate))))
    return wrong("Application-Data", header("Application-Data"), "não traz data e versão legíveis");

  return undefined;
}

function wrong(header: string, value: string, why: string): string {
  return value ? `O cabeçalho ${header} ${why}.` : `Falta o cabeçalho ${header}.`;
}

/** Whether the body has to be signed. Plain text travels unsigned. */
function signsBody(request: Request, body: string): boolean {
  if (!body || !["POST", "PUT"].includes(request.method)) return false;
  return isForm(request) || isRecordOrList(body);
}

export function isForm(request: Request): boolean {
  return (request.headers.get("Content-Type") ?? "").startsWith("application/x-www-form-urlencoded");
}

export function isRecordOrList(text: string): boolean {
  return /^\s*[{[]/.test(text);
}

/**
 * The forms in which the app may have signed this address. It signs an apostrophe as such, though it travels encoded.
 * It signs an empty query with its "?", which never travels.
 */
function signedAddresses(url: string): string[] {
  const signed = url.replaceAll("%27", "'");
  return [signed, `${signed}?`];
}

function applicationData(cipherText: string): { currentDate?: unknown; version?: unknown } {
  try {
    const decipher = createDecipheriv("aes-128-ecb", INTEGRITY_KEY, null);
    return JSON.parse(decipher.update(cipherText, "base64", "utf8") + decipher.final("utf8"));
  } catch {
    return {};
  }
}

const TOKEN_KEY = "stand-in";
const PHOTO_KEY = Buffer.from("0123456789abcdef0123456789abcdef");

const base64url = (value: unknown) => Buffer.from(JSON.stringify(value)).toString("base64url");

/** A bearer token for this session of a user. */
export function tokenOf(username: string, session = 0): string {
  const claims = { sub: username, session, sessionCryptoKey: { value: PHOTO_KEY.toString("base64") } };
  const content = `${base64url({ alg: "HS512", typ: "JWT" })}.${base64url(claims)}`;
  return `${content}.${createHmac("sha512", TOKEN_KEY).update(content).digest("base64url")}`;
}

/** A picture that the app enciphered with the key in its token. */
export function decipheredPhoto(cipherText: string): string {
  const decipher = createDecipheriv("aes-256-ecb", PHOTO_KEY, null);
  return decipher.update(cipherText, "base64", "utf8") + decipher.final("utf8");
}

/** The user whose token this is; none when we did not make it. */
export function userOfToken(token: string): string | undefined {
  const payload = token.split(".")[1] ?? "";
  try {
    const { session, sub } = JSON.parse(Buffer.from(payload, "base64url").toString());
    return tokenOf(sub, session) === token ? sub : undefined;
  } catch {
    return undefined;
  }
}
