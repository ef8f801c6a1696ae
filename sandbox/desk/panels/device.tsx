import { Smartphone, Undo2 } from "lucide-preact";
import type { Devices } from "../../devices/simulatedDevices";
import { FiscalFiles } from "../FiscalFiles";
import { Panel } from "../Panel";

export default function DevicePanel({ device }: Devices) {
  const { battery } = device;
  return (
    <Panel title="Aparelho" icon={Smartphone}>
      <label>
        Bateria: {battery.level}%
        <input
          type="range"
          value={battery.level}
          onInput={({ currentTarget }) =>
            device.emit("battery", { ...battery, level: currentTarget.valueAsNumber })
          }
        />
      </label>
      <label>
        <input
          type="checkbox"
          role="switch"
          aria-checked={battery.charging}
          checked={battery.charging}
          onChange={({ currentTarget }) =>
            device.emit("battery", { ...battery, charging: currentTarget.checked })
          }
        />
        No carregador
      </label>
      <button type="button" onClick={() => device.emit("backButton")}>
        <Undo2 /> Botão Voltar
      </button>
      {device.files && <FiscalFiles files={device.files} />}
    </Panel>
  );
}
