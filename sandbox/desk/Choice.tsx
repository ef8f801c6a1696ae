interface ChoiceProps<Option extends string> {
  /** The name of each option. */
  options: Record<Option, string>;
  chosen: Option;
  choose(option: Option): void;
}

/** Buttons side by side, of which one is chosen. */
export function Choice<Option extends string>({ options, chosen, choose }: ChoiceProps<Option>) {
  return (
    <div class="bar">
      {(Object.keys(options) as Option[]).map((option) => (
        <button type="button" key={option} aria-pressed={option === chosen} onClick={() => choose(option)}>
          {options[option]}
        </button>
      ))}
    </div>
  );
}
