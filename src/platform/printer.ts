/** The kit of the printers that are built into the device or near it. Its errors may give the reason in their text. */
export interface QuorPrint {
  listPrinters(): Promise<DevicePrinter[]>;
  print(request: PrintRequest): Promise<unknown>;
}

export interface DevicePrinter {
  uuid: string;
  name: string;
  /** 1: a roll of 42 columns. 2: a roll of 56 columns. 4: sheets. */
  paperType: number;
}

export interface PrintRequest {
  uuid: string;
  /** 1: the printers' own text format. 2: a PDF. */
  mimeType: number;
  /** Base64. */
  data: string;
  paperType: number;
  title: string;
}
