import { Capacitor, registerPlugin } from "@capacitor/core";
import type { Sled, SledChannel, SledReader } from "../sled";

/** What the plugin of the sled's kit offers to the page. */
interface SledConnectorPlugin {
  connect(options: { type: SledReader; power?: number | undefined }): Promise<void>;
  disconnect(): Promise<void>;
  startReading(options: object, onAnswer: OnAnswer): Promise<string>;
  changeEPCHeader(options: { epcs: string; header: string }, onAnswer: OnAnswer): Promise<string>;
  setPower(options: { power: number }): Promise<void>;
}

/** Called for every message; after an error with nothing and what went wrong. */
type OnAnswer = (answer: { text: string } | null, error?: { message: string }) => void;

const plugin = registerPlugin<SledConnectorPlugin>("SledConnector");

/** Nothing on a device without the kit. */
export function sledOfDevice(): Sled | undefined {
  if (!Capacitor.isPluginAvailable("SledConnector")) return undefined;
  return {
    connect: (type, power) => told(plugin.connect({ type, power })),
    disconnect: () => told(plugin.disconnect()),
    startReading: (...channels) => listen((onAnswer) => plugin.startReading({}, onAnswer), ...channels),
    changeEPCHeader: (epcs, header, ...channels) =>
      listen((onAnswer) => plugin.changeEPCHeader({ epcs, header }, onAnswer), ...channels),
    // What was started last tells what became of it.
    setPower: (power) => void plugin.setPower({ power }).catch(() => {}),
  };
}

/** A failure of the plugin has the kit's text as its message. */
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
