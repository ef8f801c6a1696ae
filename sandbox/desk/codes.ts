import { PartnerProductCode } from "../../src/catalog/PartnerProductCode";
import { APP_TYPE } from "../../src/foundation/AppFields";
import { fromBase64 } from "../../src/platform/base64";
import { codesOnBills } from "../backOffice/bills";
import type { Paper } from "../backOffice/resources/printers";
import { startingData } from "../backOffice/seed";
import type { Devices } from "../devices/simulatedDevices";

export interface Code {
  name: string;
  code: string;
}

type Codes = { [kind: string]: Code[] };

const storeSettings: Code = {
  name: "QR Code da loja",
  code: JSON.stringify({ appType: APP_TYPE, storeNumber: "0012", cloudUrl: location.origin }),
};

const { billAccounts, customers, giftCards, parkingTickets, products, vouchers } = startingData(new Date());
const onShelf = products.map(({ productDescription: name, automationCode: code = "" }) => ({ name, code }));

/** All things in the shop that have a code. */
const codes: Codes = {
  Produtos: onShelf.slice(0, 7),
  "Mais produtos": onShelf.slice(7),
  "Etiquetas de pares": products
    .filter(({ productType }) => productType === "PARTNER")
    .flatMap(({ productCode, productDescription }) => labelsOf(productCode, productDescription)),
  "IMEI e ICCID": products.flatMap(({ productDescription, units = [] }) =>
    units.map((code) => ({ name: `${productDescription} ${code}`, code })),
  ),
  "Kit com etiquetas (VAK)": ["externa", "interna", "do avental", "da tábua"].map((piece, place) => ({
    name: `Etiqueta ${piece}`,
    code: `000001${"2004".padStart(8, "0")}01${place}0`,
  })),
  Clientes: customers.flatMap(({ cardNumber, document = "", documentType, name }) => [
    { name: `${documentType} de ${name}`, code: document },
    ...(cardNumber ? [{ name: `Cartão de ${name}`, code: cardNumber }] : []),
  ]),
  Cobranças: billAccounts.flatMap(codesOnBills),
  "Cartões e vales": [
    ...giftCards.map(({ cardNumber: code }) => ({ name: `Cartão ${code}`, code })),
    ...vouchers.map(({ number, type }) => ({
      name: `Vale ${number}`,
      code: type === "VOUCHER_OMNI" ? `P${number}` : number,
    })),
  ],
  // The car park adds its own number after that of the ticket.
  Estacionamento: parkingTickets.map(({ number }) => ({ name: `Ticket ${number}`, code: `${number}$07` })),
};

/** The codes that can be shown now. While the app asks for a configuration, only that of the store. */
export function codesFor({ camera, printer }: Devices): Codes {
  if (camera.options?.qrCode) return { Configuração: [storeSettings] };
  const receipts = printer.papers.flatMap(codeOf);
  return receipts.length ? { ...codes, "Cupons impressos": receipts } : codes;
}

/** The code of the sale, from the foot of its printed receipt. */
function codeOf({ content, paperType, title }: Paper): Code[] {
  const text = paperType === "A_SERIES" ? "" : new TextDecoder().decode(fromBase64(content));
  const [code] = /(?<!\d)\d{22}(?!\d)/.exec(text) ?? [];
  return code ? [{ name: `${title} ${Number(code.slice(-7))}`, code }] : [];
}

/** Labels for the two parts of a pair. */
function labelsOf(productCode: string, name: string): Code[] {
  const { PARTNER_1, PARTNER_2, SEPARATOR } = PartnerProductCode;
  return [PARTNER_1, PARTNER_2].map((part) => {
    const digits = new PartnerProductCode().calculateCheckDigits(productCode, part);
    return { name: `${name} (${part})`, code: productCode + SEPARATOR + part + digits };
  });
}
