import type { LucideIcon } from "lucide-preact";
import type { ComponentChildren } from "preact";

export interface PanelProps {
  title: string;
  icon: LucideIcon;
  children: ComponentChildren;
}

/** The place of one device on the desk. */
export function Panel({ title, icon: Icon, children }: PanelProps) {
  return (
    <section aria-label={title}>
      <h2>
        <Icon /> {title}
      </h2>
      {children}
    </section>
  );
}
