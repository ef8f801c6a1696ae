import type { ParkingTicketCtrl } from "../../servicesale/parking/ParkingTicketCtrl";
import { PARKING_TITLE } from "../../servicesale/parking/TicketValidation";
import { bind, focus } from "../../widgets/bind";
import { Screen } from "../../widgets/Screen";

export default function ParkingTicket({ ctrl }: { ctrl: ParkingTicketCtrl }) {
  const footer = (
    <div class="bar">
      <button type="button" onClick={() => ctrl.cancel()}>
        Cancelar
      </button>
      <button type="submit" disabled={!ctrl.ticketNumber}>
        Confirmar
      </button>
    </div>
  );
  return (
    <Screen title={PARKING_TITLE} onSubmit={() => ctrl.confirm()} footer={footer}>
      <label>
        Código
        <input ref={focus} maxLength={13} autoComplete="off" {...bind(ctrl, "ticketNumber")} />
      </label>
    </Screen>
  );
}
