import type { LinearColour } from "../../../src/core/colour";
import { srgbToLinear } from "../../../src/core/colour";
import type { Pixels } from "./images";
import { rampColour, type Ramp } from "./ramp";

const columns = 64;
/** Rows of pixels for each ramp: several, so that no reader mixes one ramp with the next. */
const rowsEach = 4;

export function palettePixels(ramps: readonly Ramp[]): Pixels {
  const data = ramps.flatMap((ramp) => {
    const row = Array.from({ length: columns }, (_, x) => rampColour(ramp, x / (columns - 1))).flat();
    return Array.from({ length: rowsEach }, () => row).flat();
  });
  return { width: columns, height: ramps.length * rowsEach, channels: 3, data: Uint8Array.from(data) };
}

/** Returns where the shades of one ramp lie in the palette, as texture coordinates. */
export function paletteCoordinates(shades: readonly number[], row: number, rows: number): number[] {
  return shades.flatMap((shade) => [
    (0.5 + Math.min(1, Math.max(0, shade)) * (columns - 1)) / columns,
    (row + 0.5) / rows,
  ]);
}

/** Returns the mean colour of all vertices. The program divides by it when it tints a figure. */
export function meanColour(shades: readonly number[], ramp: Ramp): LinearColour {
  const sum: LinearColour = [0, 0, 0];
  for (const shade of shades)
    rampColour(ramp, shade).forEach((channel, i) => {
      sum[i] += srgbToLinear(channel / 255);
    });
  return sum.map((channel) => Number(Math.max(channel / shades.length, 0.003).toFixed(4))) as LinearColour;
}
