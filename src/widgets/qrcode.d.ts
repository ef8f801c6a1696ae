/** The package's usual types bring those of Node along, which no browser has. */
declare module "qrcode" {
  export function toDataURL(
    text: string,
    options: { errorCorrectionLevel: "H"; width: number; margin: number },
  ): Promise<string>;
}
