import type { LucideIcon } from "lucide-preact";
import type { ComponentChildren } from "preact";

interface PanelProps {
  title: string;
  icon: LucideIcon;
  /** Takes a column of its own, where there is room for two. */
  wide?: boolean;
  children: ComponentChildren;
}

/** The place of one device on the desk. */
export function Panel({ title, icon: Icon, wide, children }: PanelProps) {
  return (
    <section class={wide ? "wide" : undefined} aria-label={title}>
      <h2>
        <Icon /> {title}
      </h2>
      {children}
    </section>
  );
}
