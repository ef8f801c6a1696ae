import { Check, TriangleAlert, X } from "lucide-preact";
import type { DeviceConfiguration, Mark } from "../shell/login/DeviceConfiguration";

const marks: Record<Mark, { label: string; icon: preact.ComponentChildren; className?: string }> = {
  working: { label: "em andamento", icon: <span aria-busy="true" /> },
  done: { label: "concluído", icon: <Check />, className: "good" },
  failed: { label: "falhou", icon: <X />, className: "bad" },
  "not done": { label: "não executado", icon: <TriangleAlert />, className: "warning" },
};

export default function ConfigChecklist({ ctrl }: { ctrl: DeviceConfiguration }) {
  return (
    <ul class="checklist">
      {ctrl.steps.map(({ label, mark }) => (
        <li key={label}>
          {label}
          <span class={marks[mark].className} role="img" aria-label={marks[mark].label}>
            {marks[mark].icon}
          </span>
        </li>
      ))}
    </ul>
  );
}
