import type { reprintReceiptListCtrl } from "../fiscal/reprintReceiptListCtrl";
import { formatDay } from "../foundation/days";
import { formatMoney } from "../foundation/money";
import { LongList } from "../widgets/LongList";
import { Screen } from "../widgets/Screen";

export default function ReprintReceiptList({ ctrl }: { ctrl: reprintReceiptListCtrl }) {
  const { receipts, selected } = ctrl;
  return (
    <Screen
      title="Selecionar Cupom"
      onSubmit={() => ctrl.print()}
      action="Reimprimir Cupom"
      disabled={!selected.length}
    >
      <div class="receipts">
        <p>
          <span>Data</span> <span>Term</span> <span>NSU</span> <span>Valor</span>
        </p>
        <LongList
          items={receipts}
          row={(receipt) => (
            <button
              type="button"
              aria-pressed={selected.includes(receipt)}
              onClick={() => ctrl.toggle(receipt)}
            >
              <span>{formatDay(receipt.date)}</span> <span>{receipt.terminalNumber}</span>{" "}
              <span>{receipt.nsu}</span> <span>{formatMoney(receipt.totalValue)}</span>
            </button>
          )}
        />
      </div>
    </Screen>
  );
}
