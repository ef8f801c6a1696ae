import { hydrate, render } from "preact";
import { App } from "./app";
import { within } from "./platform/clock";
import { type Platform, withRedraw } from "./platform/Platform";
import { redrawOnce } from "./redraw";
import type { Screen, View } from "./shell/Screens";
// The first screen is part of the page.
import "./shell/LoginCtrl";
import "./themes/look.css";
import "./views/login";
import { Page } from "./widgets/page/Page";

/** Style classes that themes may use on every platform. */
const FIXED_CLASSES =
  "grade-a platform-browser platform-android platform-android6 platform-android6_0 platform-ready";

/** In milliseconds. Nobody waits longer for the page to be drawn. */
const LONGEST_FRAME = 1000;

const views = import.meta.glob<View>("./views/**/*.tsx", { import: "default" });

export async function loadView(name: string): Promise<View> {
  const load = views[`./${name}.tsx`];
  if (!load) throw new Error(`No view ${name}`);
  return load();
}

/** Opens the app in this page. After the first screen the page redraws itself. */
export async function openPage(platform: Platform): Promise<App> {
  // Removes the message that the page has shown so far.
  if (!document.querySelector(".screen")) document.body.textContent = "";
  let shown: Screen | undefined;
  const redraw = redrawOnce(() => {
    const { current } = app.screens;
    if (!current) return;
    document.body.className = `${app.fields.selectedTheme} ${FIXED_CLASSES}`;
    if (shown !== current) leaveButton();
    if (shown) render(<Page app={app} />, document.body);
    else takeOver(app);
    shown = current;
  });
  const app = new App(withRedraw(platform, redraw));
  app.screens.loadView = loadView;
  app.screens.rest = () => within(platform.clock, LONGEST_FRAME, drawn());
  window.addEventListener("error", ({ error, message }) => app.startUp.uncaught(error ?? message));
  window.addEventListener("unhandledrejection", ({ reason }) => app.startUp.uncaught(reason));
  if (!platform.device.onDevice)
    window.addEventListener("beforeunload", (event) => {
      // The browser's back button leaves the app: the operator would lose the sale and its payments.
      if (isSelling(app)) event.returnValue = "Venda em andamento";
    });
  await app.startUp.run();
  return app;
}

/** Takes over the sign-in that the page already shows. Operators may have typed into it. */
function takeOver(app: App): void {
  const { activeElement } = document;
  hydrate(<Page app={app} />, document.body);
  for (const input of document.querySelectorAll("input"))
    if (input.value) input.dispatchEvent(new Event("input", { bubbles: true }));
  if (activeElement instanceof HTMLInputElement) activeElement.focus();
}

/** A button that is disabled while it has the focus makes the browser lay out a half-drawn page. */
function leaveButton(): void {
  if (document.activeElement instanceof HTMLButtonElement) document.activeElement.blur();
}

/** Settles when the page is drawn. Never settles while nobody sees the page. */
function drawn(): Promise<void> {
  return new Promise((go) =>
    requestAnimationFrame(() => (window.requestIdleCallback ?? setTimeout)(() => go())),
  );
}

function isSelling({ cartService, paymentService, userService }: App): boolean {
  if (!userService.isAuthenticated() || cartService.cart.confirmedPayments) return false;
  // Bills are paid without anything in the cart.
  return cartService.hasItems() || paymentService.paymentInProgress();
}
