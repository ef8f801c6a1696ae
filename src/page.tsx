import { type ComponentType, render } from "preact";
import { App } from "./app";
import { type Platform, withRedraw } from "./platform/Platform";
import { redrawOnce } from "./redraw";
import type { Screen, View } from "./shell/Screens";

const views = import.meta.glob<View>("./views/**/*.tsx", { import: "default" });

/** Opens the app in this page: first screen, then everything redraws itself. */
export async function openPage(platform: Platform): Promise<App> {
  const redraw = redrawOnce(() => render(<Page app={app} />, document.body));
  const app = new App(withRedraw(platform, redraw));
  app.screens.loadView = async (name) => {
    const load = views[`./${name}.tsx`];
    if (!load) throw new Error(`No view ${name}`);
    return load();
  };
  await app.screens.go("login");
  redraw();
  return app;
}

function Page({ app }: { app: App }) {
  return draw(app.screens.current);
}

function draw(screen: Screen | undefined) {
  if (!screen?.view) return null;
  const View = screen.view as ComponentType<{ ctrl: unknown }>;
  return <View key={screen.visit} ctrl={screen.ctrl} />;
}
