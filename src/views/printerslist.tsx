import { ORIGIN_PLUGIN } from "../fiscal/PrinterService";
import type { PrinterChoice } from "../fiscal/Printing";
import { Screen } from "../widgets/Screen";

export default function PrintersList({ ctrl: { choose, close, printers } }: { ctrl: PrinterChoice }) {
  return (
    <Screen title="Impressoras" onClose={close}>
      <ul class="rows">
        {printers.map((printer) => (
          <li key={printer}>
            <button type="button" onClick={() => choose(printer)}>
              {printer.name}
              {printer.origin === ORIGIN_PLUGIN && " - Interna"}
            </button>
          </li>
        ))}
      </ul>
    </Screen>
  );
}
