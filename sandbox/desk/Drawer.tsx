import type { PanelProps } from "./Panel";

/** The place of a device that is seldom operated by hand: closed until somebody taps it. */
export function Drawer({ title, icon: Icon, children }: PanelProps) {
  return (
    <section aria-label={title}>
      <details>
        <summary>
          <Icon /> {title}
        </summary>
        <div>{children}</div>
      </details>
    </section>
  );
}
