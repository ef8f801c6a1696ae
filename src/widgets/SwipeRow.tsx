import type { ComponentChildren } from "preact";

interface Props {
  children: ComponentChildren;
  /** The buttons that a swipe to the left reveals. */
  actions: ComponentChildren;
}

/** A row of a list with more to it than fits. The keyboard reaches the buttons like any others. */
export function SwipeRow({ children, actions }: Props) {
  return (
    <div class="swipe">
      <div>{children}</div>
      <div>{actions}</div>
    </div>
  );
}
