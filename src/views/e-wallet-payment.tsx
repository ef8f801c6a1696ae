import type { EWalletPaymentCtrl } from "../eft/EWalletPaymentCtrl";
import { APP_NAME_DESC } from "../foundation/AppFields";
import { Screen } from "../widgets/Screen";

/** Shows the wallet's QR code to the customer. Looks like the card reader's screen. */
export default function EWalletPayment({ ctrl: { qrImage } }: { ctrl: EWalletPaymentCtrl }) {
  return (
    <Screen title={APP_NAME_DESC}>
      <div class="card-reader">
        <figure>
          {qrImage && <img src={qrImage} width={200} height={200} alt="Código QR" />}
          <figcaption aria-busy={!qrImage}>
            {qrImage ? "Aponte o celular para o QR Code" : "Aguarde consultando QR Code..."}
          </figcaption>
        </figure>
        <p role="status">{qrImage && "Aguarde o cliente realizar o pagamento..."}</p>
      </div>
    </Screen>
  );
}
