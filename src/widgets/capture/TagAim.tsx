import { Nfc } from "lucide-preact";
import type { SledPower } from "../../capture/SledPower";
import type { SledSession } from "../../capture/SledSession";
import { PowerSlider } from "./PowerSlider";
import { SledAim } from "./SledAim";

interface Props {
  ctrl: { session: SledSession; power: SledPower; connect(): Promise<void> };
}

/** Tells the operator to read tags, and lets him change the sled's power. */
export function TagAim({ ctrl }: Props) {
  const { power, session } = ctrl;
  return (
    <>
      <PowerSlider power={power} disabled={session.isAbsent || session.triggerPressed} />
      <SledAim ctrl={ctrl} icon={Nfc} absent="Leitor RFID não conectado.">
        Pressione o gatilho para ler os produtos.
      </SledAim>
    </>
  );
}
