import { formatMoney, keyedMoney, type MoneyBounds, type MoneyFormat } from "../../foundation/money";
import { refuseScans } from "./refuseScans";

interface Props extends MoneyFormat, MoneyBounds {
  label: string;
  /** In reais. Without a value the field shows R$ 0,00. */
  model: number | null | undefined;
  /** Hears of every keyed amount within the bounds; anything else never shows. */
  onModel?(amount: number): void;
  /** The longest text that can be typed. */
  tamanhomax?: number;
  somenteleitura?: boolean;
  /** The first digit takes the place of the whole amount, and Enter closes the keypad. */
  replaced?: boolean;
}

/** Keys an amount the way a cash register does: digits enter from the right, as cents. */
export function QoCampoMoeda({
  label,
  model,
  onModel,
  tamanhomax = 12,
  somenteleitura = false,
  replaced = false,
  ...rules
}: Props) {
  // Keys come faster than the screen is drawn.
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
        onFocus={({ currentTarget }) => replaced && currentTarget.select()}
        onKeyDown={({ key, currentTarget }) => replaced && key === "Enter" && currentTarget.blur()}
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
