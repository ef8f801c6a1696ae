import { Wifi } from "lucide-preact";
import type { Devices } from "../../devices/simulatedDevices";
import { Panel } from "../Panel";

const LINES = { on: "Ligada", slow: "Lenta", off: "Desligada" } as const;

export default function NetworkPanel({ network }: Devices) {
  const lines = Object.keys(LINES) as (keyof typeof LINES)[];
  return (
    <Panel title="Rede" icon={Wifi}>
      <div class="bar">
        {lines.map((line) => (
          <button
            type="button"
            key={line}
            aria-pressed={network.line === line}
            onClick={() => {
              network.line = line;
            }}
          >
            {LINES[line]}
          </button>
        ))}
      </div>
    </Panel>
  );
}
