import type { SaleDay } from "../postsale/SaleDay";
import { bind } from "../widgets/bind";

export default function SaleDayField({ ctrl }: { ctrl: SaleDay }) {
  return (
    <input type="date" {...bind(ctrl, "day")} min={ctrl.first} max={ctrl.last} aria-label="Data da venda" />
  );
}
