import { Capacitor, registerPlugin } from "@capacitor/core";
import { systemClock, within } from "../clock";
import type { Lio } from "../lio";
import type {
  EFTCallbackRequest,
  EFTCallbackResponse,
  EFTTransactionResult,
  Tef,
  TefFailure,
  TefOperation,
} from "../tef";

const PROVIDERS = ["Auttar", "Quor", "SoftwareExpress"];
/** In milliseconds. After that the app starts without the kit's answer. */
const LONGEST_ANSWER = 5000;

/** The plugin of the card reader's kit. */
interface ZemtaMobilePlugin {
  isProviderSupported(options: { provider: string }): Promise<{ supported: boolean }>;
  executeTransaction: PluginOperation;
  undoTransaction: PluginOperation;
  confirmTransaction: PluginOperation;
  sendCallbackResponse(response: EFTCallbackResponse): Promise<void>;
}

/**
 * Called for every request of the kit and for the result, which may be missing. When the operation fails, only
 * `failure` is given.
 */
type PluginOperation = (
  options: { parameters: string },
  onAnswer: (result?: EFTCallbackRequest | EFTTransactionResult | null, failure?: PluginFailure) => void,
) => Promise<string>;

interface PluginFailure {
  message?: string;
  data?: TefFailure;
}

const plugin = registerPlugin<ZemtaMobilePlugin>("ZemtaMobile");
const lio = registerPlugin<Lio>("Lio");

/** Undefined on a device without the kit. */
export async function tefOfDevice(): Promise<Tef | undefined> {
  if (!Capacitor.isPluginAvailable("ZemtaMobile")) return undefined;
  const supported: string[] = [];
  const askAbout = async (provider: string) => {
    if ((await plugin.isProviderSupported({ provider })).supported) supported.push(provider);
  };
  await within(systemClock, LONGEST_ANSWER, Promise.all(PROVIDERS.map(askAbout)));

  const operation =
    (name: "executeTransaction" | "undoTransaction" | "confirmTransaction"): TefOperation =>
    (onResult, onFailure, parameters) => {
      // The kit may send its text as null.
      const fail = ({ message = "", data }: PluginFailure) =>
        onFailure({ ...data, MensagemErro: data?.MensagemErro ?? message });
      plugin[name]({ parameters }, (result, failure) =>
        failure ? fail(failure) : onResult(result ?? {}),
      ).catch(fail);
    };
  return {
    isProviderSupported: (provider) => supported.includes(provider),
    executeTransaction: operation("executeTransaction"),
    undoTransaction: operation("undoTransaction"),
    confirmTransaction: operation("confirmTransaction"),
    // Failures are ignored: the running transaction reports them.
    sendCallbackResponse: (response) => void plugin.sendCallbackResponse(response).catch(() => {}),
  };
}

/** Undefined on every device but a LIO terminal. */
export function lioOfDevice(): Lio | undefined {
  if (!Capacitor.isPluginAvailable("Lio")) return undefined;
  // The plugin itself answers to every name, `then` included, so that it would pass for a promise that never settles.
  return {
    init: (application) => lio.init(application),
    bind: (options) => lio.bind(options),
    unbind: (options) => lio.unbind(options),
    isBound: (options) => lio.isBound(options),
    placeOrder: (order) => lio.placeOrder(order),
    checkout: (payment) => lio.checkout(payment),
    confirmOrder: (order) => lio.confirmOrder(order),
    cancelOrder: (order) => lio.cancelOrder(order),
  };
}
