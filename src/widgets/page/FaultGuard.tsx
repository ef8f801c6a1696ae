import { Component, type ComponentChildren } from "preact";
import type { App } from "../../app";

interface Props {
  app: App;
  /** What is left to do about it: whatever made the fault must go. */
  onFault(): void;
  /** Drawn instead. */
  instead?: ComponentChildren;
  children?: ComponentChildren;
}

/** Keeps a fault in drawing from freezing the page: what is inside goes, the rest lives on. */
export class FaultGuard extends Component<Props, { failed: boolean }> {
  override state = { failed: false };

  override componentDidCatch(fault: unknown): void {
    const { app, onFault } = this.props;
    this.setState({ failed: true });
    // Not in the middle of the drawing.
    app.platform.clock.after(0, () => {
      app.startUp.uncaught(fault);
      onFault();
    });
  }

  override render() {
    return this.state.failed ? this.props.instead : this.props.children;
  }
}
