import { expect, test } from "vitest";
import { accepted, type CardField, isComplete, parseOptions } from "./CardQuestion";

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

test("a choice is offered with its cents", () => {
  expect(parseOptions('(1,"2x de R$ 1.050,25")#(2, "à vista, 5% off" ,D2)#(3,Digitado)')).toEqual([
    { id: "1", label: "2x de R$ 1.050,25", value: '25"' },
    { id: "2", label: "à vista, 5% off", value: "D2" },
    { id: "3", label: "Digitado", value: "Digitado" },
  ]);
});
