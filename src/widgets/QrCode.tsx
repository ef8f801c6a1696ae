import { Component, createRef } from "preact";

interface Props {
  data: string;
  width?: number;
  height?: number;
}

/**
 * A QR code that can be read even with scratches and reflections. It is drawn only once: for another code, use another
 * `key`.
 */
export class QrCode extends Component<Props> {
  private readonly image = createRef<HTMLImageElement>();

  override async componentDidMount(): Promise<void> {
    const { toDataURL } = await import("qrcode");
    const { data, width = 128 } = this.props;
    const code = await toDataURL(data, { errorCorrectionLevel: "H", width: width * 2, margin: 2 });
    if (this.image.current) this.image.current.src = code;
  }

  render({ width = 128, height = 128 }: Props) {
    return <img class="qr-code" ref={this.image} width={width} height={height} alt="Código QR" />;
  }
}
