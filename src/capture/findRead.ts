import type { App } from "../app";
import type { SaleInfo } from "../catalog/SaleInfo";
import { messageOf } from "../foundation/failures";
import { RichText, type Text, text } from "../shell/text";
import type { Visit } from "../shell/Visit";

interface Telling {
  /** Shown while it is looked up. */
  overlay?: string;
  /** Of a code that nobody knows. */
  unknown?: "warn" | "error";
  /** What the operator reads when a failure does not say why. */
  failed: Text;
}

/**
 * The product of a code that was read. Nothing when there is none: by then the operator knows why, and which of the things
 * in his hands it is.
 */
export async function findRead(
  { alertService, busy, productService }: App,
  visit: Visit,
  code: string,
  { overlay, unknown = "warn", failed }: Telling,
): Promise<SaleInfo | undefined> {
  try {
    const search = visit.orEnd(productService.search({ code }));
    const { items } = await visit.here(overlay ? busy.during(overlay, search) : search);
    if (!items[0]) await alertService[unknown](text`Produto não encontrado!<br/>Código: <b>${code}</b>`);
    return items[0];
  } catch (failure) {
    const reason = messageOf(failure, "");
    // The reason may have line breaks and bold words of its own; in the code they are only text.
    await alertService.error(reason ? new RichText([`${reason}<br>Código: <b>`, "</b>"], [code]) : failed);
  }
}
