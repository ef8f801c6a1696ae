interface Props<Name extends string> {
  /** The text of each tab. */
  tabs: Partial<Record<Name, string>>;
  chosen: Name | undefined;
  choose(name: Name): void;
  /** Whether this tab can't be chosen now. */
  isShut?(name: Name): boolean;
}

/** A row of buttons, of which the chosen one is pressed. */
export function Tabs<Name extends string>({ tabs, chosen, choose, isShut }: Props<Name>) {
  return (
    <div class="tabs">
      {(Object.keys(tabs) as Name[]).map((name) => (
        <button
          type="button"
          key={name}
          aria-pressed={name === chosen}
          disabled={isShut?.(name)}
          onClick={() => choose(name)}
        >
          {tabs[name]}
        </button>
      ))}
    </div>
  );
}
