import type { LucideIcon } from "lucide-preact";
import type { ComponentChildren } from "preact";

interface Props {
  icon?: LucideIcon;
  /** The button's action, for people who can't see the icon. */
  label: string;
  onClick(): void;
  /** The button's fixed place on the screen, in any CSS length. Without a place it stands in the normal flow. */
  top?: string;
  right?: string;
  bottom?: string;
  left?: string;
  /** Only false hides the button. */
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
