import type { LucideIcon } from "lucide-preact";

export interface Entry {
  label: string;
  icon: LucideIcon;
  /** Greyed out, because something else has to be done first. */
  disabled?: boolean;
  onClick(): void;
}

interface Props {
  entries: Entry[];
  /** Shows two entries in each row, with the icon above the name. */
  asTiles?: boolean;
}

/** A menu that fills the middle of a screen. */
export function EntryList({ entries, asTiles }: Props) {
  return (
    <ul class={asTiles ? "ways" : "methods"}>
      {entries.map(({ disabled, icon: Icon, label, onClick }, place) => (
        <li key={place}>
          <button type="button" disabled={disabled} onClick={onClick}>
            <Icon aria-hidden /> {label}
          </button>
        </li>
      ))}
    </ul>
  );
}
