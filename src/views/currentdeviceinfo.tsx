import type { DeviceConfiguration } from "../shell/login/DeviceConfiguration";
import { Facts } from "../widgets/Facts";

export default function CurrentDeviceInfo({ ctrl }: { ctrl: DeviceConfiguration }) {
  return (
    <Facts
      facts={{
        "Número do terminal:": ctrl.config.terminalNumber || "Indisponível",
        "NSU atual:": ctrl.app.configService.nsuControll.currentNSU(),
      }}
    />
  );
}
