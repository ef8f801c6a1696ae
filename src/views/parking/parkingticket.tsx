import type { ParkingTicketCtrl } from "../../servicesale/parking/ParkingTicketCtrl";
import { PARKING_TITLE } from "../../servicesale/parking/TicketValidation";
import { bind, focus } from "../../widgets/bind";
import { FormBar } from "../../widgets/FormBar";
import { Screen } from "../../widgets/Screen";

export default function ParkingTicket({ ctrl }: { ctrl: ParkingTicketCtrl }) {
  const footer = <FormBar disabled={!ctrl.ticketNumber} onCancel={() => ctrl.cancel()} />;
  return (
    <Screen title={PARKING_TITLE} onSubmit={() => ctrl.confirm()} footer={footer}>
      <label>
        Código
        <input
          {...bind(ctrl, "ticketNumber")}
          ref={focus}
          maxLength={13}
          autoComplete="off"
          autoCapitalize="characters"
        />
      </label>
    </Screen>
  );
}
