import type { Vector3 } from "three";
import { smoothStep } from "../../../../core/easing";
import { clamp } from "../../../../core/numbers";
import { darker, lightness } from "../../kitColors";
import { at, bottomBracket, moved, palette, seatAxis } from "../bikeGeometry";
import { type BikeColours, type DetailSpec, levelPick } from "../detail";
import type { PartBins } from "../partBins";
import { splinePoints } from "../paths";
import { sweepTube } from "../sweepTube";

/** Builds post and saddle. Returns the saddle's point on the line of the seat tube. */
export function buildSaddle(bins: PartBins, colours: BikeColours, detail: DetailSpec, heightM: number): Vector3 {
  const { carbon, grey, darkMetal } = palette;
  const saddle = moved(bottomBracket, [heightM, seatAxis]);
  const fromSaddle = (x: number, y: number, z: number) => at(x, y, z).add(saddle);
  bins.add(
    "carbon",
    sweepTube(
      splinePoints(
        [moved(bottomBracket, [0.45, seatAxis]), moved(bottomBracket, [heightM - 0.05, seatAxis])],
        levelPick(detail, 1, 2, 4),
      ),
      {
        radial: detail.rad,
        n: 2.3,
        aero: 0.4,
        w: 0.0118,
        d: 0.0195,
        color: carbon,
      },
    ),
  );
  if (detail.hi) {
    const clampAt = moved(saddle, [-0.048, seatAxis]);
    bins.add(
      "carbon",
      sweepTube([at(0, 0, -0.026).add(clampAt), at(0, 0.002, 0.022).add(clampAt)], {
        radial: levelPick(detail, 4, 8, 16),
        n: 3,
        w: 0.0165,
        d: 0.0095,
        color: grey,
        caps: true,
      }),
    );
    for (const s of [1, -1]) {
      const rail = [
        fromSaddle(0.014 * s, -0.012, 0.105),
        fromSaddle(0.02 * s, -0.03, 0.07),
        fromSaddle(0.022 * s, -0.038, 0),
        fromSaddle(0.024 * s, -0.035, -0.07),
        fromSaddle(0.03 * s, -0.02, -0.11),
      ];
      bins.add(
        "metal",
        sweepTube(splinePoints(rail, levelPick(detail, 2, 6, 16)), {
          radial: levelPick(detail, 4, 4, 8),
          w: 0.0035,
          d: 0.0035,
          color: darkMetal,
        }),
      );
    }
  }
  buildShell(bins, colours, detail, fromSaddle);
  return saddle;
}

/** Half the saddle's width. `t` is 0 at the tail and 1 at the nose, both are rounded. */
function halfWidth(t: number): number {
  const side = t < 0.42 ? 0.071 - (0.008 * t) / 0.42 : 0.063 - 0.046 * smoothStep(0.42, 0.84, t);
  const round = (share: number) => Math.sqrt(Math.max(0.02, 1 - share ** 2));
  return side * (t < 0.07 ? round((0.07 - t) / 0.07) : 1) * (t > 0.94 ? round((t - 0.94) / 0.06) : 1);
}

function thickness(t: number): number {
  return (0.0155 - 0.004 * t) * (t < 0.03 ? 0.6 + 13 * t : 1) * (t > 0.97 ? 0.6 + (0.4 * (1 - t)) / 0.03 : 1);
}

function buildShell(
  bins: PartBins,
  { tape }: BikeColours,
  detail: DetailSpec,
  fromSaddle: (x: number, y: number, z: number) => Vector3,
): void {
  const { hi } = detail;
  const cover = lightness(tape) > 0.6 ? 0xeeeeee : 0x1d1e21;
  const channel = darker(cover, 0.55);
  const top = [
    fromSaddle(0, 0.006, -0.135),
    fromSaddle(0, -0.002, -0.07),
    fromSaddle(0, -0.003, 0.03),
    fromSaddle(0, -0.006, 0.1),
    fromSaddle(0, -0.011, 0.135),
  ];
  const tail = top[0].z;
  // The top of the cover follows the path, not its middle.
  const path = splinePoints(top, levelPick(detail, 5, 10, 24)).map((point) =>
    point.setY(point.y - thickness(clamp((point.z - tail) / 0.27, 0, 1))),
  );
  bins.add(
    "rubber",
    sweepTube(path, {
      radial: levelPick(detail, 6, 10, 20),
      n: 3.2,
      w: halfWidth,
      d: thickness,
      caps: true,
      // A shallow dish along the middle.
      warp: (x, y, t) => [
        x,
        y > 0 ? y - 0.22 * (1 - x ** 2) * y ** 4 * smoothStep(0.1, 0.3, t) * (1 - smoothStep(0.7, 0.9, t)) : y,
      ],
      color: (t, x, y) =>
        y <= 0.25 ? palette.carbon : hi && Math.abs(x) < 0.16 && y > 0.85 && t > 0.2 && t < 0.78 ? channel : cover,
    }),
  );
}
