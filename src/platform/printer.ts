/** The kit of the printers that are built into the device or near it. What fails may say why in its text. */
export interface QuorPrint {
  listPrinters(): Promise<DevicePrinter[]>;
  print(request: PrintRequest): Promise<unknown>;
}

export interface DevicePrinter {
  uuid: string;
  name: string;
  /** A roll of 42 columns: 1, of 56: 2, sheets: 4. */
  paperType: number;
}

export interface PrintRequest {
  uuid: string;
  /** The printers' own text: 1, a PDF: 2. */
  mimeType: number;
  /** Base64. */
  data: string;
  paperType: number;
  title: string;
}
