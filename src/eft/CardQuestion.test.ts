import { expect, test } from "vitest";
import { accepted, type CardField, isComplete } from "./CardQuestion";

test.each<[Partial<CardField>, typed: string, stands: string, complete: boolean]>([
  [{ kind: "number" }, "0000", "0000", true],
  [{ kind: "number" }, "", "", false],
  [{ kind: "number", refusesZero: true }, "00", "00", false],
  [{ kind: "number", maxSize: 3 }, "1a234", "123", true],
  [{ kind: "code", minSize: 3, maxSize: 4 }, "01", "01", false],
  [{ kind: "code", minSize: 3, maxSize: 4 }, "000", "000", true],
  [{ kind: "text" }, "A-_1é", "A_1", true],
  [{ kind: "text", minSize: 4 }, "0", "0", true],
  [{ kind: "password", minSize: 4, maxSize: 15 }, "12a", "12a", false],
  [{ kind: "password" }, "", "", false],
])("in the field %o, what was typed as '%s' stands as '%s'", (field, typed, stands, complete) => {
  const whole = { label: "", kind: "text", ...field } as CardField;
  expect([accepted(whole, typed), isComplete(whole, stands)]).toEqual([stands, complete]);
});
