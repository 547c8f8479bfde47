import type { LinearColour } from "../../../src/core/colour";
import { srgbToLinear } from "../../../src/core/colour";
import type { Pixels } from "./images";
import { rampColour, type Ramp } from "./ramp";

const columns = 64;
/** More than one row of pixels for each ramp, so that no reader mixes neighbours. */
const rowsEach = 4;

export function palettePixels(ramps: readonly Ramp[]): Pixels {
  const data = ramps.flatMap((ramp) => {
    const row = Array.from({ length: columns }, (_, x) => rampColour(ramp, x / (columns - 1))).flat();
    return Array.from({ length: rowsEach }, () => row).flat();
  });
  return { width: columns, height: ramps.length * rowsEach, channels: 3, data: Uint8Array.from(data) };
}

/** Where the shades of one ramp lie in the palette. */
export function paletteCoordinates(shades: readonly number[], row: number, rows: number): number[] {
  return shades.flatMap((shade) => [
    (0.5 + Math.min(1, Math.max(0, shade)) * (columns - 1)) / columns,
    (row + 0.5) / rows,
  ]);
}

/** Mean light of all vertices: what tints a figure divides by it. */
export function meanColour(shades: readonly number[], ramp: Ramp): LinearColour {
  const sum: LinearColour = [0, 0, 0];
  for (const shade of shades)
    rampColour(ramp, shade).forEach((channel, i) => {
      sum[i] += srgbToLinear(channel / 255);
    });
  return sum.map((channel) => Number(Math.max(channel / shades.length, 0.003).toFixed(4))) as LinearColour;
}
