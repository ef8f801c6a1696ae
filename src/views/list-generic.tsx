import { Trash2 } from "lucide-preact";
import type { AlertList } from "../shell/AlertService";

export default function ListGeneric({ ctrl }: { ctrl: AlertList }) {
  const { list, lines, onRemove } = ctrl;
  return (
    <ul class="rows">
      {list.map((entry) => (
        <li key={entry}>
          <div>
            {lines.map(({ title, field }) => (
              <p key={field}>
                {title && <b>{title}</b>}
                {title && <br />}
                {String(entry[field] ?? "")}
              </p>
            ))}
          </div>
          {onRemove && (
            <button type="button" aria-label="Remover" onClick={() => onRemove(entry)}>
              <Trash2 />
            </button>
          )}
        </li>
      ))}
    </ul>
  );
}
