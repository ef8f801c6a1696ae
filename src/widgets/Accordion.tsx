import type { LucideIcon } from "lucide-preact";
import type { ComponentChildren, TargetedEvent } from "preact";

interface Props<T> {
  title: string;
  iconTitle?: LucideIcon;
  classTitle?: string;
  /** Whether the section is open at the start. */
  expanded?: boolean;
  /** The section stays open when another one opens. */
  expandedMult?: boolean;
  list?: T[];
  /** The property that is shown for each item. */
  field?: string;
  onClick?(item: T): void;
  /** A tap on an item closes the section. */
  itemToggle?: boolean;
  /** Fetches more items when the end of the list comes into view. Left out when there are no more. */
  onInfinite?: (() => void) | undefined;
  children?: ComponentChildren;
}

/** A section that opens and closes. */
export function Accordion<T extends object>({
  title,
  iconTitle: Icon,
  classTitle,
  expanded,
  expandedMult,
  list = [],
  field = "description",
  onClick,
  itemToggle,
  onInfinite,
  children,
}: Props<T>) {
  return (
    <details open={expanded} data-alone={!expandedMult}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a summary takes taps and keys like a button */}
      <summary class={classTitle} onClick={closeOthers}>
        {Icon && <Icon />}
        {title}
      </summary>
      {list.length > 0 && (
        <ul class="rows">
          {list.map((item) => (
            <li key={item}>
              <button
                type="button"
                onClick={({ currentTarget }) => {
                  if (itemToggle) currentTarget.closest("details")?.removeAttribute("open");
                  onClick?.(item);
                }}
              >
                {String((item as Record<string, unknown>)[field])}
              </button>
            </li>
          ))}
          {onInfinite && (
            <li key={list.length}>
              <button type="button" ref={clickWhenSeen} onClick={onInfinite}>
                Mostrar mais
              </button>
            </li>
          )}
        </ul>
      )}
      {children}
    </details>
  );
}

/**
 * Closes the other sections when the operator opens this one. A section that opens by itself closes none: the operator
 * may be reading there.
 */
function closeOthers({ currentTarget: header }: TargetedEvent<HTMLElement>): void {
  if (!header.closest("details[data-alone=true]:not([open])")) return;
  for (const other of document.querySelectorAll("details[data-alone=true][open]"))
    other.removeAttribute("open");
}

function clickWhenSeen(button: HTMLButtonElement | null) {
  if (!button) return;
  const observer = new IntersectionObserver(([entry]) => entry?.isIntersecting && button.click());
  observer.observe(button);
  return () => observer.disconnect();
}
