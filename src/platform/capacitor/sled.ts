import { Capacitor, registerPlugin } from "@capacitor/core";
import type { Sled, SledChannel, SledReader } from "../sled";

/** The plugin of the sled's kit. */
interface SledConnectorPlugin {
  connect(options: { type: SledReader; power?: number | undefined }): Promise<void>;
  disconnect(): Promise<void>;
  startReading(options: object, onAnswer: OnAnswer): Promise<string>;
  changeEPCHeader(options: { epcs: string; header: string }, onAnswer: OnAnswer): Promise<string>;
  setPower(options: { power: number }): Promise<void>;
}

/** Called with every message of the kit. For an error `answer` is null, and `error` holds the kit's text. */
type OnAnswer = (answer: { text: string } | null, error?: { message: string }) => void;

const plugin = registerPlugin<SledConnectorPlugin>("SledConnector");

/** Undefined on a device without the kit. */
export function sledOfDevice(): Sled | undefined {
  if (!Capacitor.isPluginAvailable("SledConnector")) return undefined;
  return {
    connect: (type, power) => told(plugin.connect({ type, power })),
    disconnect: () => told(plugin.disconnect()),
    startReading: (...channels) => listen((onAnswer) => plugin.startReading({}, onAnswer), ...channels),
    changeEPCHeader: (epcs, header, ...channels) =>
      listen((onAnswer) => plugin.changeEPCHeader({ epcs, header }, onAnswer), ...channels),
    // Failures are ignored: the kit reports them to the operation that was started last.
    setPower: (power) => void plugin.setPower({ power }).catch(() => {}),
  };
}

/** Fails with the kit's own text, which is the message of the plugin's error. */
function told(request: Promise<void>): Promise<void> {
  return request.catch(({ message }) => Promise.reject(message));
}

function listen(
  start: (onAnswer: OnAnswer) => Promise<string>,
  onMessage: SledChannel,
  onError: SledChannel,
): void {
  const fail = ({ message } = { message: "{}" }) => onError(message);
  start((answer, error) => (answer ? onMessage(answer.text) : fail(error))).catch(fail);
}
