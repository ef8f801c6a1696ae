import { FileX } from "lucide-preact";
import { Component } from "preact";
import type { App } from "../app";
import { messageOf } from "../foundation/failures";

interface Props {
  app: App;
  /** `data` has the bytes of the file. */
  pdf: { data?: Uint8Array | undefined };
  /** Shows the page as wide as the screen, at its full height. Otherwise the page fits into the available space. */
  fullscreen?: boolean;
  onRender?(): void;
  onError?(): void;
}

/** Shows the first page of a PDF. */
export class Pdf extends Component<Props> {
  private image?: string | undefined;
  private failed = false;
  private attempt = 0;

  override componentDidMount(): void {
    void this.draw();
  }

  override componentDidUpdate(before: Props): void {
    const { pdf, fullscreen } = this.props;
    if (before.pdf !== pdf || before.fullscreen !== fullscreen) void this.draw();
  }

  override componentWillUnmount(): void {
    this.attempt++;
  }

  render({ fullscreen }: Props) {
    return (
      <span class={fullscreen ? "pdf full" : "pdf"}>
        {this.image && <img src={this.image} alt="Documento" />}
        {this.failed && (
          <span>
            <FileX size={48} />
            <b>Falha no carregamento</b>
            Não foi possível a exibição do cupom
          </span>
        )}
        {!this.image && !this.failed && <span aria-busy="true">Carregando...</span>}
      </span>
    );
  }

  private async draw(): Promise<void> {
    const { app, pdf, fullscreen } = this.props;
    const attempt = ++this.attempt;
    this.image = undefined;
    this.failed = false;
    let image: string | undefined;
    try {
      const { firstPage } = await import("./pdf/firstPage");
      image = await firstPage(pdf.data, fullscreen ? window.innerWidth : undefined);
    } catch (failure) {
      app.logService.error(messageOf(failure, `${failure}`));
    }
    // The platform doesn't know this wait, so nothing would draw the screen after it. A timer of its clock does.
    app.platform.clock.after(0, () => {
      if (attempt !== this.attempt) return;
      this.image = image;
      this.failed = !image;
      const { onRender, onError } = this.props;
      (image ? onRender : onError)?.();
    });
  }
}
