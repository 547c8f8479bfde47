import { expect, it } from "vitest";
import type { Sprite } from "../../kit/sprites";
import { flightBackdrop } from "./flightBackdrop";

const canvas = { w: 640, h: 360, dpr: 1, dark: false };

function painted() {
  flightBackdrop.drop();
  while (!flightBackdrop.prepare(canvas, 50));
  return flightBackdrop.current!;
}

const pixels = ({ image }: Sprite) => image.getContext("2d")!.getImageData(0, 0, image.width, image.height);

/** How much the colours of two columns of pixels differ, per pixel. */
function difference({ data, width, height }: ImageData, a: number, b: number): number {
  let sum = 0;
  for (let y = 0; y < height; y++)
    for (let k = 0; k < 4; k++) sum += Math.abs(data[4 * (y * width + a) + k] - data[4 * (y * width + b) + k]);
  return sum / height;
}

it("paints layers that join side by side, the same ones each time, and keeps one backdrop", () => {
  const first = painted();
  for (const name of ["far", "mid", "ground"] as const) {
    const picture = pixels(first[name]);
    expect([name, difference(picture, 0, picture.width - 1) < 8]).toEqual([name, true]);
  }
  const before = pixels(first.far).data;
  const second = painted();
  expect(pixels(second.far).data).toEqual(before);
  expect(first.sky.image.width).toBe(0);
  expect([flightBackdrop.prepare(canvas, 0), flightBackdrop.current]).toEqual([true, second]);
  flightBackdrop.drop();
});
