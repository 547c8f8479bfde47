import {
  at,
  barCentre,
  frontAxle,
  headBottom,
  moved,
  palette,
  steerAxis,
  steerNormal,
  steerPivot,
  stemDirection,
} from "../bikeGeometry";
import { type BikeColours, type DetailSpec, levelPick } from "../detail";
import type { PartBins } from "../partBins";
import { splinePoints } from "../paths";
import { sweepTube } from "../sweepTube";
import { tubeBetween } from "../tubes";

export function buildFork(bins: PartBins, colours: BikeColours, detail: DetailSpec): void {
  const { hi, hd, rad, lc, cyl } = detail;
  const { frame } = colours;
  const accent = hi ? colours.accent : frame;
  const crown = moved(headBottom, [-0.022, steerAxis]);
  // The crown runs in one curve from the head tube into the blades, a finger away from the tyre.
  const shoulder = (x: number, down: number) => moved(crown, [-down, steerAxis], [0.003, steerNormal]).setX(x);
  const arch = (t: number) => Math.sin(Math.PI * t) ** 2;
  bins.add(
    "paint",
    sweepTube(
      splinePoints(
        [
          shoulder(-0.041, 0.026),
          shoulder(-0.031, 0.004),
          shoulder(0, -0.003),
          shoulder(0.031, 0.004),
          shoulder(0.041, 0.026),
        ],
        levelPick(detail, 2, 4, 10),
      ),
      {
        radial: rad,
        n: 2.4,
        side: steerAxis,
        w: (t) => 0.011 + 0.006 * arch(t),
        d: (t) => 0.02 + 0.006 * arch(t),
        color: frame,
        caps: true,
      },
    ),
  );
  for (const s of [1, -1]) {
    const top = shoulder(0.037 * s, 0.008);
    const bottom = moved(frontAxle, [0.008, steerAxis]).add(at(0.055 * s, 0.006, 0));
    const middle = moved(top.clone().lerp(bottom, 0.55), [0.006, steerNormal]).add(at(0.004 * s, 0, 0));
    bins.add(
      "paint",
      sweepTube(splinePoints([top, middle, bottom], lc), {
        radial: rad,
        n: 2.3,
        aero: 0.38,
        caps: true,
        breaks: hi ? [0.86] : undefined,
        w: (t) => 0.0115 - 0.0035 * t,
        d: (t) => 0.022 - 0.009 * t,
        color: (t) => (t > 0.86 ? accent : frame),
      }),
    );
    if (!hi) continue;
    const axle = (x: number, y = 0, z = 0) => at(s * x, y, z).add(frontAxle);
    bins.add(
      "metal",
      tubeBetween(axle(0.054), axle(0.063), 0.0105, 0.0095, cyl, s > 0 ? palette.darkMetal : palette.silver),
    );
    if (hd && s > 0)
      bins.add("metal", tubeBetween(axle(0.063), axle(0.067, -0.003, 0.045), 0.004, 0.003, 8, palette.darkMetal));
  }
}

/** Builds what lies between the fork and the bar: headset, spacers and stem. */
export function buildStem(bins: PartBins, detail: DetailSpec): void {
  const { hi, hd } = detail;
  const { carbon, grey, darkMetal } = palette;
  const onSteerer = (up: number) => moved(steerPivot, [up, steerAxis]);
  const stack = (from: number, to: number, radius: number, colour: number, toRadius = radius, isClosed = false) =>
    tubeBetween(onSteerer(from), onSteerer(to), radius, toRadius, levelPick(detail, 6, 12, 20), colour, isClosed);
  if (hi) {
    bins.add(
      "carbon",
      stack(0.004, 0.012, 0.0215, carbon, 0.019),
      stack(0.012, 0.024, 0.0178, grey),
      stack(0.024, 0.064, 0.0195, carbon),
    );
    bins.add("metal", stack(0.064, 0.068, 0.016, darkMetal, 0.014, true));
  } else {
    bins.add("carbon", stack(0.004, 0.064, 0.0195, carbon, 0.0195, true));
  }
  bins.add(
    "carbon",
    sweepTube(splinePoints([onSteerer(0.044), moved(barCentre, [-0.012, stemDirection])], levelPick(detail, 1, 2, 6)), {
      radial: levelPick(detail, 5, 10, 20),
      n: 2.8,
      w: (t) => 0.0155 - 0.002 * t,
      d: (t) => 0.0185 - 0.0015 * t,
      color: carbon,
    }),
    tubeBetween(
      at(-0.026, 0, 0).add(barCentre),
      at(0.026, 0, 0).add(barCentre),
      0.0205,
      0.0205,
      levelPick(detail, 6, 12, 24),
      carbon,
    ),
  );
  if (!hd) return;
  for (const x of [-0.016, 0.016]) {
    for (const y of [-0.012, 0.012])
      bins.add(
        "metal",
        tubeBetween(at(x, y, 0.019).add(barCentre), at(x, y, 0.024).add(barCentre), 0.0032, 0.0032, 6, darkMetal),
      );
  }
  bins.add(
    "metal",
    tubeBetween(
      moved(onSteerer(0.04), [-0.019, steerNormal]),
      moved(onSteerer(0.04), [-0.023, steerNormal]),
      0.0035,
      0.0035,
      6,
      darkMetal,
    ),
  );
}
