import { expect, test } from "vitest";
import { openSale } from "../../../sandbox/sale";
import { SearchForm } from "./SearchForm";

test.each<[typed: Partial<SearchForm>, isDisabled: boolean]>([
  [{}, true],
  [{ orderNumber: "501" }, false],
  [{ orderNumber: "0" }, true],
  [{ orderNumber: "50a" }, true],
  [{ orderNumber: "501", storeNumber: "12" }, true],
  [{ orderNumber: "501", storeNumber: "0012" }, false],
  [{ externalOrderNumber: "A-1", storeNumber: "0000" }, true],
  [{ customerName: "Ana" }, true],
  [{ customerName: "Anabela", storeNumber: "12" }, false],
  [{ orderDate: "2027-03-10" }, false],
  [{ orderDate: "2027-03-11" }, true],
  [{ orderDate: "2027-03-11", orderNumber: "501" }, false],
])("the form can search only with complete fields: %o", (typed, isDisabled) => {
  expect(Object.assign(new SearchForm(openSale().app), typed).isSearchDisabled).toBe(isDisabled);
});
