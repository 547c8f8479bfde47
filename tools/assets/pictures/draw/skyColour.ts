import type { LinearColour } from "../../../../src/core/colour";
import { lerp, smoothStep } from "../../../../src/core/easing";
import { clamp } from "../../../../src/core/numbers";
import { noise3 } from "../../kit/noise";
import type { Point } from "../../kit/vectors";
import type { Light } from "./light";

/** Writes what shines from a direction into `colour`. */
export function skyColour(
  { sky, disc, glow, discColour, discDegrees, stars }: Light,
  [x, y, z]: Point,
  colour: LinearColour,
): void {
  // Most of the sky's colours lie low above the horizon.
  const place = (1 - Math.sqrt(clamp(y, 0, 0.7) / 0.7)) * (sky.length - 1);
  const step = Math.min(Math.floor(place), sky.length - 2);
  const towards = x * disc[0] + y * disc[1] + z * disc[2];
  const near = Math.max(0, towards);
  const shine = 0.55 * near ** 6 + 0.6 * near ** 60;
  const inDisc = smoothStep(
    Math.cos(((discDegrees + 0.12) * Math.PI) / 180),
    Math.cos((discDegrees * Math.PI) / 180),
    towards,
  );
  const star = stars && y > 0.05 ? starAt(x, y, z) : 0;
  for (let i = 0; i < 3; i++)
    colour[i] = lerp(
      lerp(sky[step][i], sky[step + 1][i], place - step) + glow[i] * shine + star,
      discColour[i],
      inDisc,
    );
}

function starAt(x: number, y: number, z: number): number {
  const scale = 90;
  return smoothStep(0.945, 0.99, noise3(x * scale, y * scale, z * scale, 3)) * 0.8 * smoothStep(0.05, 0.4, y);
}
