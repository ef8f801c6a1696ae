import type { ComponentChildren } from "preact";

interface Props {
  children: ComponentChildren;
  /** The buttons that a swipe to the left reveals. */
  actions: ComponentChildren;
}

/** A row of a list with more to it than fits. The keyboard reaches the buttons like any others. */
export function SwipeRow({ children, actions }: Props) {
  return (
    // biome-ignore lint/a11y: keys click the buttons inside
    <div class="swipe" onClick={({ currentTarget }) => closeRows(currentTarget)}>
      <div>{children}</div>
      <div>{actions}</div>
    </div>
  );
}

/** A tap on any row, or on one of its buttons, puts the buttons of all away. */
function closeRows(row: Element): void {
  for (const each of row.closest("ul")?.querySelectorAll(".swipe") ?? [])
    each.scrollTo({ left: 0, behavior: "smooth" });
}
