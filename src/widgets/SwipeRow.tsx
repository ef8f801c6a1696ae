import type { ComponentChildren } from "preact";

interface Props {
  children: ComponentChildren;
  /** Buttons that a swipe to the left shows. */
  actions: ComponentChildren;
}

/** A row with hidden buttons beside it. The keyboard reaches them like any others. */
export function SwipeRow({ children, actions }: Props) {
  return (
    // biome-ignore lint/a11y: keys click the buttons inside
    <div class="swipe" onClick={({ currentTarget }) => closeRows(currentTarget)}>
      <div>{children}</div>
      <div>{actions}</div>
    </div>
  );
}

/** Hides the buttons of all rows after a tap on any row or button. */
function closeRows(row: Element): void {
  for (const each of row.closest("ul")?.querySelectorAll(".swipe") ?? [])
    each.scrollTo({ left: 0, behavior: "smooth" });
}
