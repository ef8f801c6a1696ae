import type { LucideIcon } from "lucide-preact";

export interface Entry {
  label: string;
  icon: LucideIcon;
  /** Faded: something is missing first. */
  disabled?: boolean;
  onClick(): void;
}

/** A menu in the middle of a screen. */
export function EntryList({ entries }: { entries: Entry[] }) {
  return (
    <ul class="methods">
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
