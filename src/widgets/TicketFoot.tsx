import type { TicketReading } from "../servicesale/parking/TicketReading";

/** The button for parking tickets that can't be read. */
export function TicketFoot({ ctrl }: { ctrl: TicketReading }) {
  return (
    <div class="stack under-aim">
      <button type="button" disabled={ctrl.reader.resting} onClick={() => ctrl.typeTicket()}>
        Informar Manualmente
      </button>
    </div>
  );
}
