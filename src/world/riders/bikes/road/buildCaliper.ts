import type { Vector3 } from "three";
import { at, moved, palette } from "../bikeGeometry";
import { type DetailSpec, levelPick } from "../detail";
import type { PieceTaker } from "../partBins";
import { splinePoints } from "../paths";
import { sweepTube } from "../sweepTube";
import { tubeBetween } from "../tubes";

/** Builds a brake, which grips its disc in `direction` from the axle. Plain bikes have none. */
export function buildCaliper(
  bins: PieceTaker,
  detail: DetailSpec,
  axle: Vector3,
  direction: { z: number; y: number },
  discX: number,
): void {
  if (!detail.hi) return;
  const away = at(0, direction.y, direction.z).normalize();
  const along = at(0, -away.z, away.y);
  const middle = moved(axle, [0.071, away]).add(at(discX + 0.009, 0, 0));
  bins.add(
    "carbon",
    sweepTube(
      splinePoints([moved(middle, [-0.027, along]), moved(middle, [0.027, along])], levelPick(detail, 1, 3, 8)),
      {
        radial: levelPick(detail, 4, 8, 16),
        n: 3.4,
        w: 0.0135,
        d: (t) => 0.0145 + 0.002 * Math.sin(Math.PI * t),
        color: palette.carbon,
        caps: true,
      },
    ),
  );
  if (!detail.hd) return;
  const outwards = (from: Vector3, start: number, end: number, radius: number, segments: number, colour: number) =>
    tubeBetween(at(start, 0, 0).add(from), at(end, 0, 0).add(from), radius, radius, segments, colour);
  bins.add(
    "metal",
    ...[-0.016, 0.016].map((offset) =>
      outwards(moved(middle, [offset, along]), 0.013, 0.017, 0.0035, 8, palette.silver),
    ),
    outwards(middle, 0.0135, 0.0155, 0.009, 16, palette.darkMetal),
    tubeBetween(moved(middle, [0.014, away]), moved(middle, [0.019, away]), 0.0025, 0.002, 8, palette.silver),
  );
}
