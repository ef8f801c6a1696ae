import type { ComponentChildren } from "preact";
import type { TicketReading } from "../servicesale/parking/TicketReading";
import { PARKING_TITLE } from "../servicesale/parking/TicketValidation";
import { Loading } from "./Loading";
import { Screen } from "./Screen";
import { onSwipeLeft } from "./swipe";
import "../themes/reading.css";

/** Where parking tickets are read, by whatever reader. */
export function TicketScreen({ ctrl, children }: { ctrl: TicketReading; children: ComponentChildren }) {
  const footer = (
    <div class="stack">
      <button type="button" disabled={ctrl.reader.resting} onClick={() => ctrl.typeTicket()}>
        Informar Manualmente
      </button>
    </div>
  );
  return (
    <Screen title={PARKING_TITLE} footer={footer}>
      <div class="aim" {...onSwipeLeft(() => ctrl.reader.resting || ctrl.typeTicket())}>
        {children}
      </div>
      {ctrl.validation.isAsking && <Loading text=" Validando..." />}
    </Screen>
  );
}
