import { ReceiptText } from "lucide-preact";
import type { ParkingTicketResultCtrl } from "../../servicesale/parking/ParkingTicketResultCtrl";
import { PARKING_TITLE } from "../../servicesale/parking/TicketValidation";
import { Pdf } from "../../widgets/Pdf";
import { Screen } from "../../widgets/Screen";
import "../../themes/receipts.css";

export default function ParkingTicketResult({ ctrl }: { ctrl: ParkingTicketResultCtrl }) {
  const { app, documents, shown } = ctrl;
  const back = documents.length > 0 && <button type="submit">Voltar</button>;
  return (
    <Screen title={PARKING_TITLE} onSubmit={() => ctrl.goBack()} footer={back}>
      <div class="receipt">
        {shown ? <Pdf app={app} pdf={shown} fullscreen /> : <ReceiptText size={96} />}
      </div>
    </Screen>
  );
}
