import { expect, test } from "vitest";
import { findFace, SIDE } from "./faceFinder";

/** Hair, skin, eyes, nose and mouth of a face: ellipses around its middle, with width, height and colour. */
const drawing = [
  [0, -2, 52, 70, [60, 40, 30]],
  [0, 4, 42, 58, [222, 178, 150]],
  [-9, -2, 9, 4, [40, 30, 30]],
  [9, -2, 9, 4, [40, 30, 30]],
  [0, 9, 7, 4, [170, 120, 100]],
  [0, 19, 18, 5, [150, 60, 60]],
] as const;

function draw(left: number, top: number, scale: number): Uint8ClampedArray {
  const rgba = new Uint8ClampedArray(SIDE * SIDE * 4).fill(200);
  for (let place = 0; place < SIDE * SIDE; place++)
    for (const [x, y, width, height, colour] of drawing) {
      const across = ((place % SIDE) - left) / scale - x;
      const down = (Math.floor(place / SIDE) - top) / scale - y;
      if (Math.hypot(across / width, down / height) < 0.5) rgba.set(colour, place * 4);
    }
  return rgba;
}

// The expected numbers are what face-api's own code finds in the same pixels.
test.each([
  [draw(40, 50, 1), { sureness: 0.8292, x: 0.3962, y: 0.6435, width: 0.8114 }],
  [draw(60, 40, 0.7), { sureness: 0.588, x: 0.6016, y: 0.4699, width: 0.4758 }],
])("the network finds face %#", (pixels, { sureness, x, y, width }) => {
  expect(findFace(pixels)).toEqual({
    sureness: expect.closeTo(sureness, 3),
    x: expect.closeTo(x, 3),
    y: expect.closeTo(y, 3),
    width: expect.closeTo(width, 3),
  });
});
