import type { LucideIcon } from "lucide-preact";
import type { ComponentChildren } from "preact";
import type { SledSession } from "../../capture/SledSession";

interface Props {
  ctrl: { session: SledSession; connect(): Promise<void> };
  icon: LucideIcon;
  /** The text when the sled was taken off. */
  absent: string;
  /** The text that tells the operator what to do. */
  children: ComponentChildren;
}

/** Tells what the sled waits for, or offers to connect it again. */
export function SledAim({ absent, children, ctrl, icon: Icon }: Props) {
  const { isAbsent } = ctrl.session;
  return (
    <div class="aim">
      <Icon aria-hidden />
      <p>{isAbsent ? absent : children}</p>
      {isAbsent && (
        <button type="submit" onClick={() => ctrl.connect()}>
          Conectar
        </button>
      )}
    </div>
  );
}
