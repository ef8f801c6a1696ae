import { Component } from "preact";
import { fromBase64 } from "../../src/platform/base64";
import type { Paper } from "../backOffice/resources/printers";

const columns = { THERMAL_42COLS: 42, THERMAL_56COLS: 56 };

/** A printed paper: a roll in its own width, or sheets. */
export class Printout extends Component<{ paper: Paper }> {
  private sheets: string[] = [];

  override async componentDidMount(): Promise<void> {
    const { content, paperType } = this.props.paper;
    if (paperType !== "A_SERIES") return;
    const { sheetsOf } = await import("./sheetsOf");
    this.sheets = await sheetsOf(fromBase64(content));
    this.forceUpdate();
  }

  render({ paper: { content, paperType, printer, title } }: { paper: Paper }) {
    return (
      <figure>
        <figcaption>
          {printer}: {title}
        </figcaption>
        {paperType === "A_SERIES" ? (
          this.sheets.map((sheet) => <img key={sheet} src={sheet} alt="Folha" />)
        ) : (
          <pre style={{ width: `${columns[paperType]}ch` }}>
            {new TextDecoder().decode(fromBase64(content))}
          </pre>
        )}
      </figure>
    );
  }
}
