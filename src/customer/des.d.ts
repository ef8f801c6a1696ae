/** The package has no types of its own. */
declare module "des.js" {
  /** Triple DES, block by block. */
  export const EDE: {
    create(options: { type: "encrypt" | "decrypt"; key: Uint8Array; padding: boolean }): {
      /** The last of it, or all. */
      final(text: Uint8Array): number[];
    };
  };
}
