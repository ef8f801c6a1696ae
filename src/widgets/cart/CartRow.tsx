import type { ComponentChildren, TargetedEvent } from "preact";
import type { LineOption } from "../../cart/screen/lineControls";
import { SwipeRow } from "../SwipeRow";

interface Props {
  title: string;
  /** What is empty or false is left out; of what is true the name says it all. */
  details: Record<string, ComponentChildren>;
  /** What else can be done with it: a swipe reveals them, or the row's button. */
  options: LineOption[];
  /** Quantity and amount, which have a place of their own: the title may be as long as it likes. */
  children: ComponentChildren;
  /** Stands beside the title. */
  shortcut?: ComponentChildren;
  after?: ComponentChildren;
}

/** Something that the sale holds. */
export function CartRow({ title, details, options, children, shortcut, after }: Props) {
  return (
    <SwipeRow
      actions={
        <div class="cart-options">
          {options.map(({ label, open }) => (
            <button
              type="button"
              key={label}
              onClick={(event) => {
                slide(event);
                open();
              }}
            >
              {label}
            </button>
          ))}
        </div>
      }
    >
      <div class="cart-row">
        <header>
          <h2>{title}</h2>
          {shortcut}
          {options.length > 0 && (
            <button type="button" aria-label={`Opções de ${title}`} onClick={slide}>
              ⋮
            </button>
          )}
        </header>
        <p>
          {Object.entries(details).map(([name, value]) =>
            value ? (
              <span key={name}>
                {name} <b>{value}</b>
              </span>
            ) : null,
          )}
        </p>
        <div>{children}</div>
        {after}
      </div>
    </SwipeRow>
  );
}

/** Uncovers the row's options, or covers them again. */
function slide({ currentTarget }: TargetedEvent<HTMLElement>): void {
  const row = currentTarget.closest(".swipe");
  row?.scrollTo({ left: row.scrollLeft ? 0 : row.scrollWidth, behavior: "smooth" });
}
