import type { App } from "../app";
import type { CartCustomer } from "./CartCustomer";

/** Shows a photo, a JPEG in Base64, with a question. Returns nothing when the popup closes without an answer. */
export function askAboutPhoto({ popups }: App, title: string, photo: string): Promise<boolean | undefined> {
  return popups.show<boolean>({
    title,
    view: "views/partials/customerphoto",
    ctrl: photo,
    buttons: [
      { text: "Não", cancel: true, answer: false },
      { text: "Sim", main: true, answer: true },
    ],
  });
}

/** Asks the operator whether the customer is the person in the registered photo, and logs the answer. */
export async function confirmCustomerPhoto(app: App, customer: CartCustomer): Promise<boolean> {
  const faceImage = app.biometricsService.getCustomerFaceImage(customer);
  const isHe = faceImage && (await askAboutPhoto(app, "O cliente é o mesmo da foto?", faceImage));
  if (typeof isHe !== "boolean") return false;
  const { cartService, configService, logService, userService } = app;
  const { storeNumber, terminalNumber } = configService.config;
  logService.info(
    `Store: [${storeNumber}], WorkstationId: [${terminalNumber}], OperatorPartyId: [${userService.operatorCode()}], TransactionSequence: [${cartService.cart.nsu}] - [biometrics validation] - User reported that the photo displayed is ${isHe ? "match" : "not match"} with customer`,
  );
  return isHe;
}
