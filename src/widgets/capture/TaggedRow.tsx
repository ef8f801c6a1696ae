import { Radio } from "lucide-preact";
import type { ComponentChildren } from "preact";
import type { App } from "../../app";
import type { EpcTagStatus } from "../../capture/epc";
import type { Digits } from "../../foundation/BaseConfig";
import { formatMoney } from "../../foundation/money";
import { CartRow } from "../cart/CartRow";
import { TagMark } from "./TagMark";

interface Props {
  app: App;
  line: TaggedLine;
  status: EpcTagStatus | undefined;
  isWriting: boolean;
  /** The meaning of the icons for the tag's status. */
  marks?: { good: string; bad?: string };
  children?: ComponentChildren;
}

/** The fields that all kinds of sold products have. */
interface TaggedLine {
  productCode: string;
  automationCode?: string | undefined;
  productDescription?: string | undefined;
  epcTag?: string | null | undefined;
  unitValue?: number | undefined;
  totalValue: number;
  totalExhib?: number | null;
  orderNumber?: Digits | undefined;
  groupCode?: Digits | undefined;
  showrooming?: boolean | undefined;
}

/** A product whose alarm the sled switches off or on. */
export function TaggedRow({ app, children, isWriting, line, marks, status }: Props) {
  const { epcTag, groupCode, orderNumber, productDescription = "", showrooming, unitValue = 0 } = line;
  const { totalValue } = line;
  const totalExhib = line.totalExhib ?? totalValue;
  const details = {
    "Cód.:": app.fields.getItemDisplayCode(line),
    "Pedido:": orderNumber,
    "Preço:": formatMoney(unitValue),
    "Agrup:": groupCode,
    "Desconto:": totalValue > totalExhib && formatMoney(totalValue - totalExhib),
    Showrooming: showrooming,
  };
  return (
    <CartRow title={productDescription} details={details}>
      {epcTag && <Radio class={isWriting && !status ? "blinking" : ""} aria-label="Etiqueta RFID" />}
      {children}
      <TagMark status={status} {...marks} />
    </CartRow>
  );
}
