/** An error that its handlers know by its kind. */
function errorOfKind<K extends string>(kind: K) {
  return class extends Error {
    readonly kind = kind;
    override readonly name = kind;
  };
}

/** The sale holds something that asks for a customer. */
export class SaleRestrictionError extends errorOfKind("SaleRestrictionError") {}
export class CustomerFieldError extends errorOfKind("CustomerFieldError") {}
export class CustomerNotFoundError extends errorOfKind("CustomerNotFoundError") {}
export class CustomerNotIdentifiedError extends errorOfKind("CustomerNotIdentifiedError") {}
export class InternalServerError extends errorOfKind("InternalServerError") {}

/** The product did not go into the sale. The operator knows why, or did not want it: there is nothing more to say. */
export class NothingAddedError extends errorOfKind("NothingAddedError") {}

/** The customer who was found is the operator himself. */
export class SelfServiceNotAllowedError extends errorOfKind("SelfServiceNotAllowedError") {
  constructor() {
    super("Proibido auto serviço!");
  }
}
