import type { LucideIcon } from "lucide-preact";
import type { ComponentChildren } from "preact";

interface Props {
  icon?: LucideIcon;
  /** What the button does, for who cannot see the icon. */
  label: string;
  onClick(): void;
  /** Where on the screen the button is fixed, in any length; without a place it stands among the rest. */
  top?: string;
  right?: string;
  bottom?: string;
  left?: string;
  /** Hidden only by false. */
  visible?: boolean | undefined;
  disabled?: boolean | undefined;
  animate?: boolean | undefined;
  children?: ComponentChildren;
}

/** A round button over the screen's content. */
export function ButtonFloat({
  icon: Icon,
  label,
  onClick,
  visible,
  disabled,
  animate,
  children,
  ...place
}: Props) {
  if (visible === false) return null;
  const fixed = Object.values(place).some(Boolean);
  return (
    <button
      type="button"
      class={animate ? "float appearing" : "float"}
      style={fixed ? { position: "fixed", ...place } : undefined}
      aria-label={label}
      disabled={disabled}
      onClick={onClick}
    >
      {Icon && <Icon />}
      {children}
    </button>
  );
}
