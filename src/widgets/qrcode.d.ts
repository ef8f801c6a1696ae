/** The package's usual types also bring those of Node, which no browser has. */
declare module "qrcode" {
  export function toDataURL(
    text: string,
    options: { errorCorrectionLevel: "H"; width: number; margin: number },
  ): Promise<string>;
  /** The squares, row after row; 1 is dark. */
  export function create(text: string): { modules: { size: number; data: Uint8Array } };
}
