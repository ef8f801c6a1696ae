import { Minus } from "lucide-preact";

interface Selectable {
  selected?: boolean;
}

export interface CustomerItem extends Selectable {
  name?: string;
  email?: string;
}

interface Props<T extends object> {
  items: (T & Selectable)[];
  /** "CUSTOMER" shows a card with name and e-mail. Otherwise a row shows the property `itemProperty`. */
  itemTemplate?: "CUSTOMER";
  itemProperty?: string;
  deletable?: boolean;
  onItemClick(item: T): void;
  onDelete?(item: T): void;
}

/** A list from which the operator chooses. */
export function ItemList<T extends object>(props: Props<T>) {
  const { items, itemTemplate, itemProperty = "", deletable, onItemClick, onDelete } = props;
  return (
    <ul class="rows">
      {items.map((item) => (
        <li key={item}>
          <button type="button" aria-pressed={item.selected === true} onClick={() => onItemClick(item)}>
            {itemTemplate === "CUSTOMER" ? (
              <CustomerItemDetail customer={item} />
            ) : (
              String((item as Record<string, unknown>)[itemProperty])
            )}
          </button>
          {deletable && (
            <button type="button" aria-label="Remover" onClick={() => onDelete?.(item)}>
              <Minus />
            </button>
          )}
        </li>
      ))}
    </ul>
  );
}

function CustomerItemDetail({ customer }: { customer: CustomerItem }) {
  return (
    <span>
      <b>{customer.name}</b>
      <br />
      {customer.email}
    </span>
  );
}
