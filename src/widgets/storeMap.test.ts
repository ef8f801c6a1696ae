import { expect, test } from "vitest";
import { storeMapAddrress } from "./storeMap";

test.each([
  [undefined, "3", "Brasil"],
  [
    { streetAddress: "Rua  A & B, fundos", streetNumber: "7", city: "São Paulo", postalCode: "01310-100" },
    "15",
    "Rua A & B,7,01310100,São Paulo",
  ],
  [{ streetAddress: ", Rua A", city: "Santos" }, "15", ", Rua A,Santos"],
  [{ streetAddress: null, postalCode: null, city: "Campinas" }, "15", ",Campinas"],
  [{ postalCode: 13010100 as never }, "15", ",13010100"],
])("the map of %o", (address, zoom, place) => {
  const query = new URL(storeMapAddrress({ address })).searchParams;
  expect([query.get("zoom"), query.get("q")]).toEqual([zoom, place]);
});
