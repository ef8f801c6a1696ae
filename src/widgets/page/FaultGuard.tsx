import { Component, type ComponentChildren } from "preact";
import type { App } from "../../app";

interface Props {
  app: App;
  /** Removes whatever has caused the fault. */
  onFault(): void;
  /** Drawn instead of the faulty part. */
  instead?: ComponentChildren;
  children?: ComponentChildren;
}

/** Keeps a fault in drawing from freezing the page: only the part inside it disappears. */
export class FaultGuard extends Component<Props, { failed: boolean }> {
  override state = { failed: false };

  override componentDidCatch(fault: unknown): void {
    const { app, onFault } = this.props;
    this.setState({ failed: true });
    // Waits until the drawing has ended.
    app.platform.clock.after(0, () => {
      app.startUp.uncaught(fault);
      onFault();
    });
  }

  override render() {
    return this.state.failed ? this.props.instead : this.props.children;
  }
}
