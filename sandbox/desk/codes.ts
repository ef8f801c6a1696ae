import { APP_TYPE } from "../../src/foundation/AppFields";
import { products } from "../backOffice/products";
import type { SimulatedCamera } from "../devices/simulatedCamera";

export interface Code {
  name: string;
  code: string;
}

const storeSettings: Code = {
  name: "QR Code da loja",
  code: JSON.stringify({ appType: APP_TYPE, storeNumber: "0012", cloudUrl: location.origin }),
};

const codesOfProducts = products().flatMap(
  ({ productDescription: name, automationCode = "", units = [] }) => [
    { name, code: automationCode },
    ...units.map((code) => ({ name: `${name} (${code})`, code })),
  ],
);

/** What there is to hold before the camera: the store's configuration while the app asks for one, else products. */
export function codesFor({ options }: SimulatedCamera): Code[] {
  return options?.qrCode ? [storeSettings] : codesOfProducts;
}
