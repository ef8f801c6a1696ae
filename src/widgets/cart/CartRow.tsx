import type { ComponentChildren } from "preact";
import { onSwipeLeft } from "../swipe";

interface Props {
  title: string;
  /** What is empty or false is left out; of what is true the name says it all. */
  details: Record<string, ComponentChildren>;
  /** Offers what else can be done with it, after a swipe or a tap on the row's button. */
  onOptions?: (() => void) | undefined;
  /** Quantity and amount, which have a place of their own: the title may be as long as it likes. */
  children: ComponentChildren;
  /** Stands beside the title. */
  shortcut?: ComponentChildren;
  after?: ComponentChildren;
}

/** What is sold with a product lies open in some row: its buttons are too near for swipes. */
function showsServices(): boolean {
  return document.querySelector(".cart-row details[open]") !== null;
}

/** Something that the sale holds. */
export function CartRow({ title, details, onOptions, children, shortcut, after }: Props) {
  return (
    <div class="cart-row" {...(onOptions && onSwipeLeft(() => showsServices() || onOptions()))}>
      <header>
        <h2>{title}</h2>
        {shortcut}
        {onOptions && (
          <button type="button" aria-label={`Opções de ${title}`} onClick={onOptions}>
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
  );
}
