import { Download } from "lucide-preact";
import { Component } from "preact";
import type { FileStore } from "../../src/platform/files";

const FOLDER = "/storage/emulated/0/Quor/NervaTolmo/paf";

/** The files that the fiscal menu has put onto the handheld. They can be opened here. */
export class FiscalFiles extends Component<{ files: FileStore }> {
  private names: string[] = [];

  override componentDidMount(): void {
    void this.look();
  }
  override componentDidUpdate(): void {
    void this.look();
  }

  render({ files }: { files: FileStore }) {
    return this.names.map((name) => (
      <button key={name} type="button" onClick={() => save(files, name)}>
        <Download /> {name}
      </button>
    ));
  }

  private async look(): Promise<void> {
    const names = (await this.props.files.list(FOLDER)).filter((name) => name.endsWith(".gz"));
    if (names.length === this.names.length) return;
    this.names = names;
    this.forceUpdate();
  }
}

async function save(files: FileStore, name: string): Promise<void> {
  const content = await files.readBytes(`${FOLDER}/${name}`);
  const link = document.createElement("a");
  link.href = URL.createObjectURL(new Blob([content as BlobPart]));
  link.download = name;
  link.click();
  URL.revokeObjectURL(link.href);
}
