import { expect, test } from "vitest";
import { pageList } from "./pageList";

test.each([
  [1, 0, ""],
  [1, 3, "1 2 3"],
  [1, 10, "1 2 3 ... 10"],
  [2, 10, "1 2 3 ... 10"],
  [3, 6, "1 ... 3 ... 6"],
  [5, 10, "1 ... 5 ... 10"],
  [9, 10, "1 ... 8 9 10"],
  [10, 10, "1 ... 8 9 10"],
])("on page %i of %i: %s", (current, last, pages) => {
  expect(pageList(current, last).join(" ")).toBe(pages);
});
