import type { Steps } from "../../../../core/steps";
import { smoothStep } from "../../../../core/easing";
import {
  at,
  bottomBracket,
  headBottom,
  moved,
  palette,
  rearAxle,
  seatAxis,
  seatNormal,
  steerAxis,
  steerPivot,
} from "../bikeGeometry";
import { type BikeColours, type DetailSpec, levelPick } from "../detail";
import type { PartBins } from "../partBins";
import { splinePoints } from "../paths";
import { sweepTube } from "../sweepTube";
import { tubeBetween } from "../tubes";

/** The main triangle and the stays, without the fork. */
export function* buildFrame(bins: PartBins, colours: BikeColours, detail: DetailSpec): Steps {
  const { hi, hd, rad, ls, lc, cyl } = detail;
  const { frame } = colours;
  const accent = hi ? colours.accent : frame;
  const breaks = (...shares: number[]) => (hi ? shares : undefined);

  bins.add(
    "paint",
    sweepTube(splinePoints([moved(headBottom, [-0.014, steerAxis]), moved(steerPivot, [0.008, steerAxis])], ls), {
      radial: rad,
      n: 2.3,
      aero: 0.42,
      caps: true,
      w: (t) => 0.0225 - 0.004 * t + 0.0015 * (2 * Math.abs(t - 0.5)) ** 3,
      d: (t) => 0.034 - 0.006 * t,
      color: (_, __, y) => (y < -0.9 ? accent : frame),
    }),
  );
  const topFront = moved(steerPivot, [-0.032, steerAxis]);
  const topRear = moved(bottomBracket, [0.495, seatAxis]);
  bins.add(
    "paint",
    sweepTube(
      splinePoints(
        [
          topFront,
          topFront
            .clone()
            .lerp(topRear, 0.5)
            .add(at(0, 0.008, 0)),
          topRear,
        ],
        lc,
      ),
      {
        radial: rad,
        n: 2.6,
        w: (t) => 0.0205 - 0.0055 * t,
        d: (t) => 0.0185 - 0.004 * t,
        color: frame,
      },
    ),
  );
  yield;

  const downFront = moved(headBottom, [0.04, steerAxis]);
  const downRear = at(0, 0.004, 0.006).add(bottomBracket);
  const downMiddle = moved(downFront.clone().lerp(downRear, 0.5), [0.006, at(0, 0.7, -0.7).normalize()]);
  bins.add(
    "paint",
    sweepTube(splinePoints([downFront, downMiddle, downRear], lc), {
      radial: rad,
      n: 2.4,
      aero: 0.32,
      breaks: breaks(0.83, 0.88),
      w: (t) => 0.021 + 0.012 * smoothStep(0.55, 1, t),
      d: (t) => 0.031 - 0.004 * t,
      color: (t) => (t > 0.83 && t < 0.88 ? accent : frame),
    }),
  );
  yield;

  const seatTube = [
    bottomBracket,
    moved(bottomBracket, [0.17, seatAxis], [0.013, seatNormal]),
    moved(bottomBracket, [0.36, seatAxis], [0.004, seatNormal]),
    moved(bottomBracket, [0.535, seatAxis]),
  ];
  bins.add(
    "paint",
    sweepTube(splinePoints(seatTube, lc), {
      radial: rad,
      n: 2.3,
      aero: 0.35,
      caps: true,
      breaks: breaks(0.95),
      w: (t) => 0.021 - 0.003 * t,
      d: (t) => 0.026 - 0.006 * Math.sin(Math.min(1, 1.6 * t) * Math.PI) + 0.002 * t,
      color: (t) => (t > 0.95 ? accent : frame),
    }),
  );
  for (const s of [1, -1]) {
    yield;
    buildStays(bins, detail, s, frame, accent);
    if (hi) {
      const axle = (x: number, y = 0, z = 0) => at(s * x, y, z).add(rearAxle);
      bins.add(
        "metal",
        tubeBetween(axle(0.07), axle(0.079), 0.0105, 0.0095, cyl, s > 0 ? palette.darkMetal : palette.silver),
      );
      if (hd && s > 0)
        bins.add("metal", tubeBetween(axle(0.079), axle(0.083, -0.004, 0.045), 0.004, 0.003, 8, palette.darkMetal));
    }
  }
  const shell = (x: number) => at(x, 0, 0).add(bottomBracket);
  bins.add(
    "paint",
    tubeBetween(shell(-0.043), shell(0.043), 0.0285, 0.0285, levelPick(detail, 6, 12, 24), frame, false),
  );
  bins.add("carbon", tubeBetween(shell(-0.047), shell(0.047), 0.0215, 0.0215, cyl, palette.carbon));
}

function buildStays(bins: PartBins, detail: DetailSpec, s: number, frame: number, accent: number): void {
  const { hi } = detail;
  const radial = levelPick(detail, 5, 8, 14);
  const top = moved(bottomBracket, [0.405, seatAxis]).add(at(0.019 * s, 0, -0.004));
  const bottom = at(0.067 * s, 0.013, 0.006).add(rearAxle);
  bins.add(
    "paint",
    sweepTube(
      splinePoints(
        [
          top,
          top
            .clone()
            .lerp(bottom, 0.5)
            .add(at(0.006 * s, 0, 0)),
          bottom,
        ],
        levelPick(detail, 2, 6, 16),
      ),
      {
        radial,
        n: 2.2,
        aero: 0.3,
        breaks: hi ? [0.06, 0.11] : undefined,
        w: (t) => 0.0078 - 0.0018 * t,
        d: (t) => 0.0118 - 0.003 * t,
        color: (t) => (t > 0.06 && t < 0.11 ? accent : frame),
      },
    ),
  );
  const chainStay = [
    at(0.03 * s, -0.004, -0.02).add(bottomBracket),
    at(0.036 * s, 0.29, -0.2),
    at(0.064 * s, 0.322, -0.4),
    at(0.068 * s, -0.009, 0.012).add(rearAxle),
  ];
  bins.add(
    "paint",
    sweepTube(splinePoints(chainStay, levelPick(detail, 3, 6, 18)), {
      radial,
      n: 2.5,
      side: at(0, 1, 0),
      w: (t) => 0.0105 - 0.0045 * t,
      d: (t) => 0.0155 - 0.0055 * t,
      color: frame,
    }),
  );
  if (hi) {
    const dropout = [at(0.068 * s, 0.02, 0).add(rearAxle), at(0.068 * s, -0.014, 0.008).add(rearAxle)];
    bins.add("paint", sweepTube(dropout, { radial, n: 3, w: 0.004, d: 0.016, color: frame, caps: true }));
  }
}
