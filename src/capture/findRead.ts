import type { App } from "../app";
import type { SaleInfo } from "../catalog/SaleInfo";
import { isSilence, messageOf } from "../foundation/failures";
import { RichText, type Text, text } from "../shell/text";
import type { Visit } from "../shell/Visit";

interface Telling {
  /** The text that is shown during the search. */
  overlay?: string;
  /** The kind of popup for an unknown code. */
  unknown?: "warn" | "error";
  /** The text for a failure that has none of its own. */
  failed: Text;
  /** Tells the operator that no answer came. Without it, that is a failure like others. */
  tellSilence?(): Promise<unknown>;
}

/**
 * Finds the product of a code that was read. Returns nothing when there is none; then the operator has been told why,
 * and for which code.
 */
export async function findRead(
  { alertService, busy, productService }: App,
  visit: Visit,
  code: string,
  { overlay, unknown = "warn", failed, tellSilence }: Telling,
): Promise<SaleInfo | undefined> {
  try {
    const search = visit.orEnd(productService.search({ code }));
    const { items } = await visit.here(overlay ? busy.during(overlay, search) : search);
    if (!items[0]) await alertService[unknown](text`Produto não encontrado!<br/>Código: <b>${code}</b>`);
    return items[0];
  } catch (failure) {
    if (tellSilence && isSilence(failure)) return void (await tellSilence());
    const reason = messageOf(failure, "");
    // The reason may contain line breaks and bold words. The code is inserted as plain text.
    await alertService.error(reason ? new RichText([`${reason}<br>Código: <b>`, "</b>"], [code]) : failed);
  }
}
