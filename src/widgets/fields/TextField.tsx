import type { ComponentProps } from "preact";
import { focus } from "../bind";

type Props = ComponentProps<"input"> & { label: string; takesFocus?: boolean; isWrong?: boolean | undefined };

/** An input with its label: `<TextField label="NSU" {...bind(ctrl, "nsu")} />`. Browsers don't fill it in. */
export function TextField({ label, takesFocus, isWrong, ...input }: Props) {
  return (
    <label>
      {label}
      <input
        ref={takesFocus ? focus : undefined}
        autoComplete="off"
        aria-invalid={isWrong || undefined}
        {...input}
      />
    </label>
  );
}
