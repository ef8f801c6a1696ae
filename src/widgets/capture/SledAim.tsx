import type { LucideIcon } from "lucide-preact";
import type { ComponentChildren } from "preact";
import type { SledSession } from "../../capture/SledSession";
import "../../themes/reading.css";

interface Props {
  ctrl: { session: SledSession; connect(): Promise<void> };
  icon: LucideIcon;
  /** Once the sled was taken off. */
  absent: string;
  /** What the operator is to do. */
  children: ComponentChildren;
}

/** What the sled waits for, or the way to connect it again. */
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
