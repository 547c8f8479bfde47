import { Color } from "three";
import { expect, it } from "vitest";
import { hexColour, linearColour, mixColours } from "./colour";

it("agrees with the renderer about light", () => {
  for (const hex of [0x000000, 0x0a1b2c, 0x7f8040, 0xffffff]) {
    const colour = linearColour(hex);
    new Color(hex).toArray().forEach((channel, i) => expect(colour[i]).toBeCloseTo(channel, 6));
    expect(hexColour(colour)).toBe(hex);
  }
});

it("mixes light, not numbers: half black, half white is brighter than 0x80", () => {
  expect(hexColour(mixColours(linearColour(0), linearColour(0xffffff), 0.5))).toBe(0xbcbcbc);
});
