/** The customer who was found is the operator himself. */
export class SelfServiceNotAllowedError extends Error {
  readonly kind = "SelfServiceNotAllowedError";

  constructor() {
    super("Proibido auto serviço!");
  }
}
