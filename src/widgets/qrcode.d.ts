/** The package's usual types bring those of Node along, which no browser has. */
declare module "qrcode" {
  export function toDataURL(
    text: string,
    options: { errorCorrectionLevel: "H"; width: number; margin: number },
  ): Promise<string>;
  /** 1 is dark; line after line. */
  export function create(text: string): { modules: { size: number; data: Uint8Array } };
}
