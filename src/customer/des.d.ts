/** The package has no types of its own. */
declare module "des.js" {
  /** Triple DES in ECB mode: each block is enciphered for itself. */
  export const EDE: {
    create(options: { type: "encrypt" | "decrypt"; key: Uint8Array; padding: boolean }): {
      /** Processes the last part of a text, or a whole one. */
      final(text: Uint8Array): number[];
    };
  };
}
