import { type ComponentChildren, type ComponentType, render } from "preact";
import { App } from "./app";
import { type Platform, withRedraw } from "./platform/Platform";
import { redrawOnce } from "./redraw";
import type { Screen, View } from "./shell/Screens";
import "./themes/look.css";
import { FaultGuard } from "./widgets/page/FaultGuard";
import { Layers } from "./widgets/page/Layers";
import { MessageBar } from "./widgets/page/MessageBar";
import { PassingNote } from "./widgets/page/PassingNote";
import { AboveFoot } from "./widgets/Screen";

// The first screen comes while the rest opens.
void import("./shell/LoginCtrl");
void import("./views/login");

const views = import.meta.glob<View>("./views/**/*.tsx", { import: "default" });

export async function loadView(name: string): Promise<View> {
  const load = views[`./${name}.tsx`];
  if (!load) throw new Error(`No view ${name}`);
  return load();
}

/** Opens the app in this page: first screen, then everything redraws itself. */
export async function openPage(platform: Platform): Promise<App> {
  // What the page has said so far.
  document.body.textContent = "";
  const redraw = redrawOnce(() => {
    document.body.className = app.fields.selectedTheme;
    render(<Page app={app} />, document.body);
  });
  const app = new App(withRedraw(platform, redraw));
  app.screens.loadView = loadView;
  window.addEventListener("error", ({ error, message }) => app.startUp.uncaught(error ?? message));
  window.addEventListener("unhandledrejection", ({ reason }) => app.startUp.uncaught(reason));
  if (!platform.device.onDevice)
    window.addEventListener("beforeunload", (event) => {
      // The way back of a browser leads out of the app, and whoever takes it would lose the sale with its money.
      if (isPaying(app)) event.returnValue = "Pagamento em andamento";
    });
  await app.startUp.run();
  return app;
}

function isPaying({ cartService, paymentService }: App): boolean {
  return paymentService?.paymentInProgress() && !cartService.cart.confirmedPayments;
}

/** All that is seen. */
export function Page({ app }: { app: App }) {
  const { shell, current } = app.screens;
  const screen = draw(app, current, () => app.screens.giveWay());
  const passing = [<PassingNote key="note" app={app} />, <MessageBar key="bar" app={app} />];
  return (
    <>
      <AboveFoot.Provider value={passing}>
        {shell ? draw(app, shell, () => {}, screen) : screen}
      </AboveFoot.Provider>
      <Layers app={app} />
    </>
  );
}

/** When the frame can't be drawn, the screen inside it is there without. */
function draw(app: App, screen: Screen | undefined, onFault: () => void, inside?: ComponentChildren) {
  if (!screen?.view) return null;
  const View = screen.view as ComponentType<{ ctrl: unknown }>;
  return (
    <FaultGuard key={screen.visit} app={app} onFault={onFault} instead={inside}>
      <View ctrl={screen.ctrl}>{inside}</View>
    </FaultGuard>
  );
}
