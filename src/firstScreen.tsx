import { render } from "preact-render-to-string";
import { App } from "./app";
import { systemClock } from "./platform/clock";
import type { Platform } from "./platform/Platform";
import { LoginCtrl } from "./shell/LoginCtrl";
import type { View } from "./shell/Screens";
import { Visit } from "./shell/Visit";
import Login from "./views/login";
import { Page } from "./widgets/page/Page";

/** At build time there is no platform: this one stores nothing. */
const platform = { clock: systemClock, store: { get() {}, async remove() {} }, device: {} };
const app = new App(platform as unknown as Platform);
const visit = new Visit(systemClock);
app.screens.current = {
  state: app.screens.definition("login"),
  params: {},
  visit,
  ctrl: new LoginCtrl(app, visit),
  view: Login as View,
};

/** The sign-in as HTML. The page contains it, so that operators see it before any code of the app has run. */
export const firstScreen = render(<Page app={app} />).replace("<input", "<input autofocus");
