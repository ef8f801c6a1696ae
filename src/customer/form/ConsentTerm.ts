import { ecb } from "@noble/ciphers/aes.js";
import { utf8ToBytes } from "@noble/hashes/utils.js";
import type { App } from "../../app";
import { fromBase64, toBase64 } from "../../platform/base64";
import type { PopupInput } from "../../shell/Popups";
import type { Visit } from "../../shell/Visit";
import type { CartCustomer } from "../CartCustomer";
import type { EulaAnswer } from "../CustomerService";

const WAIT = "Por favor, aguarde...";
const KEY_BITS = 128;

/** Asks the customer to accept the store's terms. He has received a PIN for that, and tells it to the operator. */
export class ConsentTerm {
  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    private readonly customer: CartCustomer,
  ) {}

  /** False when the customer does not agree or the query fails; the operator has already been told why. */
  async checkEula(): Promise<boolean> {
    const answer = await this.searchEula();
    if (!answer || answer.alreadyAccepted) return answer !== undefined;
    const key = keyIn(answer);
    if (key) return this.askForPin(key);
    await this.visit.here(this.app.alertService.error("Formato de criptografia não suportado"));
    return false;
  }

  private async searchEula(): Promise<EulaAnswer | undefined> {
    const { alertService, busy, customerService } = this.app;
    const { document: documentValue, email, address } = this.customer;
    const digits = address?.phone ?? "";
    const phone = /^\d{10,11}$/.test(digits) ? `55${digits}` : undefined;
    let failure: unknown;
    try {
      const search = customerService.searchEula({ documentValue, email, phone });
      const answer = await this.visit.here(busy.during(WAIT, search));
      if (answer?.alreadyAccepted || answer?.key) return answer;
    } catch (reason) {
      failure = reason;
    }
    const unknown = "Erro consultando termo de consentimento do cliente";
    await this.visit.here(alertService.restError(failure, unknown));
    return undefined;
  }

  /** Asks for the PIN again and again, until it is right or the customer gives up. */
  private async askForPin(key: Uint8Array): Promise<boolean> {
    const input: PopupInput = { type: "tel", value: "", maxLength: 4, digits: true };
    const popup = this.app.popups.show<string>({
      title: "Termo de consentimento",
      subtitle: "Digite o PIN informado pelo cliente",
      input,
      className: "pin",
      buttons: [
        { text: "Cancelar", cancel: true },
        {
          text: "Confirmar",
          main: true,
          onTap: () => (input.value ? { answer: input.value } : undefined),
        },
      ],
    });
    const pin = await this.visit.here(popup);
    if (!pin) return false;
    return (await this.confirmEula(pin, key)) || this.askForPin(key);
  }

  private async confirmEula(pinCode: string, key: Uint8Array): Promise<boolean> {
    const { alertService, busy, customerService, logService } = this.app;
    const { name, document: documentValue, email } = this.customer;
    const pin = toBase64(ecb(key).encrypt(utf8ToBytes(pinCode)));
    try {
      const confirmation = customerService.confirmEula({ name, documentValue, email, pin });
      const answer = await this.visit.here(busy.during(WAIT, confirmation));
      Object.assign(this.customer, { pinCode, pinType: answer?.pinType });
      logService.info("Confirmação de termo realizada com sucesso.");
      return true;
    } catch (failure) {
      await this.visit.here(alertService.restError(failure, "Erro na confirmação do Termo"));
      return false;
    }
  }
}

/** The key that enciphers this PIN; nothing when the app doesn't support its kind. */
function keyIn({ key }: EulaAnswer): Uint8Array | undefined {
  if (key?.type !== "AES" || key.length !== KEY_BITS) return undefined;
  try {
    const bytes = fromBase64(key.value);
    return bytes.length === KEY_BITS / 8 ? bytes : undefined;
  } catch {
    return undefined;
  }
}
