import type { ComponentChildren } from "preact";
import { formatMoney, keyedMoney, type MoneyBounds, type MoneyFormat } from "../../foundation/money";
import { refuseScans } from "./refuseScans";

interface Props extends MoneyFormat, MoneyBounds {
  label: ComponentChildren;
  /** The amount in reais. Without a value the field shows R$ 0,00. */
  model: number | null | undefined;
  /** Called for each typed amount within the bounds. Other amounts are never shown. */
  onModel?(amount: number): void;
  /** The longest text that can be typed. */
  tamanhomax?: number;
  somenteleitura?: boolean;
  /** Enter closes the keypad. */
  closedByEnter?: boolean;
}

/**
 * A field for an amount. Digits enter from the right, as cents, like on a cash register. The first digit after a tap
 * replaces the whole amount: otherwise a corrected amount would keep digits of the old one.
 */
export function QoCampoMoeda({
  label,
  model,
  onModel,
  tamanhomax = 12,
  somenteleitura = false,
  closedByEnter = false,
  ...rules
}: Props) {
  // Keeps the last amount, because keys may come faster than the screen is drawn.
  let keyed = model;
  return (
    <label>
      {label}
      <input
        class="inputCampoMoeda"
        inputMode="tel"
        maxLength={tamanhomax}
        readOnly={somenteleitura}
        value={formatMoney(model ?? 0, rules)}
        onFocus={({ currentTarget }) => currentTarget.select()}
        onKeyDown={({ key, currentTarget }) => closedByEnter && key === "Enter" && currentTarget.blur()}
        onBeforeInput={refuseScans}
        onInput={({ currentTarget: field }) => {
          const amount = keyedMoney(field.value, keyed, rules);
          field.value = formatMoney(amount ?? 0, rules);
          if (typeof amount === "number" && amount !== keyed) onModel?.(amount);
          keyed = amount;
        }}
      />
    </label>
  );
}
