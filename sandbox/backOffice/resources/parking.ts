import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";
import { exitReceiptOf } from "../documents/parking";
import { withPdf } from "../documents/printable";

/** Validates tickets. A car leaves only with a validated one. */
export function parking(routes: Routes, office: BackOffice): void {
  routes.post("/v1/parking/authorize/exit", (call) => {
    const { saleDate, saleNsu, storeNumber, ticketNumber } = call.var.body;
    const ticket = office.data.parkingTickets.find(({ number }) => number === ticketNumber);
    if (!ticket) return call.json({ authStatus: "DENIED", message: "Ticket não encontrado." });
    const isKnown = ticket.saleNsu !== undefined;
    ticket.saleNsu ??= saleNsu;
    return call.json({
      authStatus: isKnown ? "ALREADY_AUTHORIZED" : "AUTHORIZED",
      message: isKnown ? "A saída deste ticket já estava autorizada." : "Saída autorizada. Boa viagem!",
      printData: withPdf(exitReceiptOf(office, { storeNumber, ticketNumber, saleDate })),
    });
  });
}
