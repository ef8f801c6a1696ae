import type { LucideIcon } from "lucide-preact";

export interface Entry {
  label: string;
  icon: LucideIcon;
  /** Faded: something is missing first. */
  disabled?: boolean;
  onClick(): void;
}

interface Props {
  entries: Entry[];
  /** Two a row, each with its icon above its name. */
  asTiles?: boolean;
}

/** A menu in the middle of a screen. */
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
