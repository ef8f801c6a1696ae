import type { Params, Screen } from "./Screens";
import type { FlowScreen, ScreenName, ScreenParams } from "./states";
import type { UtilService } from "./UtilService";

/** The way back of a flow: the screens so far, each with its parameters. It is never changed, only replaced. */
interface FlowHistory {
  flow: ScreenName[];
  params: Params[];
}

const NO_HISTORY: FlowHistory = { flow: [], params: [] };

/** Opens the next screen of a flow, with a way back to the current one. */
export async function navigateForward<Name extends FlowScreen>(
  this: UtilService,
  state: Name,
  params?: ScreenParams<Name>,
): Promise<void> {
  const { current } = this.app.screens;
  const { flow, params: given } = historyOf(current);
  const flowHistory: FlowHistory = current
    ? { flow: [...flow, current.state.name], params: [...given, current.params] }
    : { flow, params: given };
  await this.navigateWithoutHistory<FlowScreen>(state, { ...params, flowHistory });
}

/**
 * Returns to the flow's previous screen, or to this earlier one. It opens with the same parameters as before, except
 * for those in `changed`. Does nothing when there is no such screen.
 */
export async function navigateBack(this: UtilService, changed?: Params, earlier?: ScreenName): Promise<void> {
  const { flow, params } = historyOf(this.app.screens.current);
  const place = earlier ? flow.lastIndexOf(earlier) : flow.length - 1;
  const state = flow[place];
  if (state) await this.navigateWithoutHistory<ScreenName>(state, { ...params[place], ...changed });
}

/** Whether the current screen has a previous one in its flow. */
export function canNavigateBack(this: UtilService): boolean {
  return historyOf(this.app.screens.current).flow.length > 0;
}

/** Copies the parameters of a screen. If the way back leads to `name`, it now leads to the screen before that. */
export function withoutLast<Given extends object>(given: Given, name: ScreenName): Given {
  const { flow, params } = (given as { flowHistory?: FlowHistory }).flowHistory ?? NO_HISTORY;
  if (flow[flow.length - 1] !== name) return given;
  return { ...given, flowHistory: { flow: flow.slice(0, -1), params: params.slice(0, -1) } };
}

function historyOf(screen: Screen | undefined): FlowHistory {
  const history = screen?.params.flowHistory as FlowHistory | undefined;
  return history ?? NO_HISTORY;
}
