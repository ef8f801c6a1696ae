import type { ComponentChildren, ComponentType } from "preact";
import type { App } from "../../app";
import type { Screen } from "../../shell/Screens";
import { AboveFoot } from "../Screen";
import { FaultGuard } from "./FaultGuard";
import { Layers } from "./Layers";
import { MessageBar } from "./MessageBar";
import { PassingNote } from "./PassingNote";

/** The whole page: frame, screen, messages and popups. */
export function Page({ app }: { app: App }) {
  const { shell, current } = app.screens;
  const screen = draw(app, current, () => app.screens.giveWay());
  const byCamera = current?.state.name === "calderine.camera-product-search";
  const passing = (
    <div class={byCamera ? "passing below-preview" : "passing"}>
      <PassingNote app={app} />
      <MessageBar app={app} />
    </div>
  );
  return (
    <>
      <AboveFoot.Provider value={passing}>
        {shell ? draw(app, shell, () => {}, screen) : screen}
      </AboveFoot.Provider>
      <Layers app={app} />
    </>
  );
}

/** Draws a screen. If the frame around the screen can't be drawn, the screen is drawn without it. */
function draw(app: App, screen: Screen | undefined, onFault: () => void, inside?: ComponentChildren) {
  if (!screen?.view) return null;
  const View = screen.view as ComponentType<{ ctrl: unknown }>;
  return (
    <FaultGuard key={screen.visit} app={app} onFault={onFault} instead={inside}>
      <View ctrl={screen.ctrl}>{inside}</View>
    </FaultGuard>
  );
}
