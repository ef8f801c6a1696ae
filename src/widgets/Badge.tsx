interface Props {
  value?: number | string | undefined;
  /** Draws the eye to every new value. */
  animate?: boolean;
}

/** A small round mark with a count; nothing while there is nothing to count. */
export function Badge({ value, animate }: Props) {
  if (!value) return null;
  return (
    <span key={value} class={animate ? "badge appearing" : "badge"}>
      {value}
    </span>
  );
}
