import { isInteger } from "../values";

/** The settings that an administrator can write into a file on the device. */
interface PlainConfiguration {
  host?: string;
  /** Digits, like the store's number. */
  port?: string;
  storeNumber?: string;
}

/** Reads lines like "quor-webservices.host=10.0.0.7", and reports wrong keys and values to `note`. */
export function parsePlainConfiguration(text: string, note: (text: string) => void): PlainConfiguration {
  const found: PlainConfiguration = {};
  for (const line of text.split("\n").map((each) => each.trim())) {
    const [key, value, ...more] = line.split("=").map((part) => part.trim());
    if (value === undefined || more.length > 0) continue;
    if (!key || !value) {
      note(`Chave ou valor inválidos na linha '${line}'.`);
    } else if (key === "quor-webservices.host") {
      found.host = value;
    } else if (key === "quor-webservices.port") {
      if (isInteger(value)) found.port = value;
      else note(`Porta do Quor Webservices invalida: '${value}'.`);
    } else if (key === "quor-webservices.storeNumber") {
      if (isInteger(value)) found.storeNumber = value;
      else note(`Número da Loja do Quor Webservices inválida: '${value}'.`);
    } else {
      note(`Chave '${key}' de valor '${value}' não reconhecida!`);
    }
  }
  return found;
}
