import { ShieldAlert, ShieldCheck, X } from "lucide-preact";
import type { CartCtrl } from "../../cart/CartCtrl";
import type { CartItem } from "../../cart/CartItem";
import type { NonFiscalItem } from "../../cart/SaleCart";
import { formatMoney } from "../../foundation/money";
import { additionalServices } from "../../servicesale/additionalServices";

/** Warranties and insurances of a product. Where they are offered, with the buttons to add, change and remove them. */
export function LineServices({ ctrl, line }: { ctrl: CartCtrl; line: CartItem }) {
  const isOffered = ctrl.offersServices(line);
  const change = () => ctrl.updateAdditionalServices(line);
  if (!line.nonFiscalItems?.length)
    return (
      isOffered && (
        <button type="button" onClick={change}>
          Adicionar garantia
        </button>
      )
    );
  return (
    <details>
      <summary>ver garantias</summary>
      <ul class="rows">
        {line.nonFiscalItems.map((service) => (
          <li key={service}>
            <span>
              {service.nonFiscalOperationType === "EXTENDED_WARRANTY" ? <ShieldCheck /> : <ShieldAlert />}{" "}
              {nameOf(service)} <b>{formatMoney(service.value)}</b>
            </span>
            {isOffered && (
              <>
                <button type="button" onClick={change}>
                  ALTERAR
                </button>
                <button
                  type="button"
                  aria-label={`Remover ${nameOf(service)}`}
                  onClick={() => ctrl.deleteService(line, service)}
                >
                  <X />
                </button>
              </>
            )}
          </li>
        ))}
      </ul>
    </details>
  );
}

/** A service that came with an order has no description, so its type gives the name. */
function nameOf({ description, nonFiscalOperationType }: NonFiscalItem): string | undefined {
  return description ?? additionalServices(nonFiscalOperationType);
}
