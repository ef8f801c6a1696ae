/** Creates a class of errors that handlers recognise by `kind`. */
function errorOfKind<K extends string>(kind: K) {
  return class extends Error {
    readonly kind = kind;
    override readonly name = kind;
  };
}

/** The sale can't go on, because of a product that nobody may buy or that needs to know its customer. */
export class SaleRestrictionError extends errorOfKind("SaleRestrictionError") {}
export class CustomerFieldError extends errorOfKind("CustomerFieldError") {}
export class CustomerNotFoundError extends errorOfKind("CustomerNotFoundError") {}
export class CustomerNotIdentifiedError extends errorOfKind("CustomerNotIdentifiedError") {}
export class InternalServerError extends errorOfKind("InternalServerError") {}

/** The product was not added. The operator has read why, or has cancelled: show no further message. */
export class NothingAddedError extends errorOfKind("NothingAddedError") {}

/** The customer who was found is the operator himself. */
export class SelfServiceNotAllowedError extends errorOfKind("SelfServiceNotAllowedError") {
  constructor() {
    super("Proibido auto serviço!");
  }
}
