interface ChoiceProps<Option extends string> {
  /** Each with its name. */
  options: Record<Option, string>;
  chosen: Option;
  choose(option: Option): void;
}

/** One of a few, side by side. */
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
