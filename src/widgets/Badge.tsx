interface Props {
  value?: number | string | undefined;
  /** Draws attention to each new value. */
  animate?: boolean;
}

/** A small round mark with a count. It is hidden while the count is zero. */
export function Badge({ value, animate }: Props) {
  if (!value) return null;
  return (
    <span key={value} class={animate ? "badge appearing" : "badge"}>
      {value}
    </span>
  );
}
