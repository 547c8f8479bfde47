import { smoothStep } from "../../../../core/easing";
import { at, bikeGeometry, palette, pitchRadius } from "../bikeGeometry";
import { type BikeColours, type DetailSpec, levelPick } from "../detail";
import type { PartBins, PieceTaker } from "../partBins";
import { splinePoints } from "../paths";
import { ringStack, toothedRing } from "../rings";
import { sweepTube } from "../sweepTube";
import { colouredBox, tubeBetween } from "../tubes";

const { carbon, grey, silver, darkMetal } = palette;
const { crankLength } = bikeGeometry;

/** Builds cranks and chainrings about the bottom bracket, with the left arm up. */
export function buildCrankset(bins: PartBins, { accent }: BikeColours, detail: DetailSpec): void {
  const { hi, hd } = detail;
  for (const s of [1, -1]) {
    const end = s * crankLength;
    bins.add(
      "carbon",
      sweepTube(splinePoints([at(0.061 * s, 0, 0), at(0.071 * s, end, 0)], levelPick(detail, 1, 2, 8)), {
        radial: levelPick(detail, 4, 8, 16),
        n: 3,
        breaks: hd ? [0.15, 0.85] : undefined,
        w: (t) => 0.0085 - 0.0012 * t,
        d: (t) => 0.0165 - 0.0055 * t,
        color: (t, _, y) => (hd && Math.abs(y) < 0.12 && t > 0.15 && t < 0.85 ? accent : carbon),
      }),
      tubeBetween(at(0.052 * s, 0, 0), at(0.07 * s, 0, 0), 0.02, 0.019, levelPick(detail, 6, 10, 22), carbon),
      tubeBetween(at(0.063 * s, end, 0), at(0.079 * s, end, 0), 0.0125, 0.0125, levelPick(detail, 5, 8, 16), carbon),
    );
  }
  if (hi)
    bins.add(
      "metal",
      tubeBetween(at(-0.06, 0, 0), at(0.06, 0, 0), 0.0122, 0.0122, levelPick(detail, 5, 6, 12), darkMetal, false),
    );
  if (hd) buildChainrings(bins);
  else buildPlainRing(bins, detail);
}

function buildChainrings(bins: PartBins): void {
  bins.add("metal", tubeBetween(at(0.07, 0, 0), at(0.0735, 0, 0), 0.0115, 0.0105, 16, silver));
  for (let k = 0; k < 4; k++) {
    const angle = (k / 4) * 2 * Math.PI + Math.PI / 4 + 0.12;
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    bins.add(
      "carbon",
      sweepTube([at(-0.056, 0.012 * cos, 0.012 * sin), at(-0.049, 0.06 * cos, 0.06 * sin)], {
        radial: 8,
        n: 3,
        w: 0.004,
        d: (t) => 0.011 - 0.004 * t,
        color: carbon,
        caps: true,
      }),
    );
    bins.add(
      "metal",
      tubeBetween(at(-0.051, 0.055 * cos, 0.055 * sin), at(-0.0535, 0.055 * cos, 0.055 * sin), 0.004, 0.004, 8, silver),
    );
  }
  bins.add(
    "metal",
    toothedRing(50, -0.0455, 0.004, 0.053, -1, true, grey, 0xa9aeb5),
    toothedRing(34, -0.038, 0.0035, 0.05, -1, false, grey, 0x8f949b),
  );
}

function buildPlainRing(bins: PartBins, { hi }: DetailSpec): void {
  const radius = pitchRadius(50) + 0.003;
  bins.add(
    "metal",
    hi
      ? ringStack(
          [
            [0.03, -0.0475],
            [radius - 0.006, -0.0475],
            [radius, -0.0475],
            [radius, -0.0435],
            [0.05, -0.0435],
          ],
          28,
          (entry) => (entry === 2 || entry === 3 ? 0x9a9fa6 : grey),
        )
      : ringStack(
          [
            [0.03, -0.0475],
            [radius, -0.0475],
            [radius, -0.0435],
          ],
          12,
          (entry) => (entry === 0 ? grey : 0x8a8f96),
        ),
  );
}

/** Builds a pedal, with its axle at the origin. */
export function buildPedal(bins: PieceTaker, detail: DetailSpec, s: 1 | -1): void {
  if (detail.hi)
    bins.add(
      "metal",
      tubeBetween(at(-0.05 * s, 0, 0), at(0.015 * s, 0, 0), 0.0068, 0.0068, levelPick(detail, 4, 6, 12), silver, false),
    );
  if (!detail.hd) {
    bins.add("carbon", colouredBox(0.06, 0.018, 0.085, at(0, 0.002, -0.002), carbon));
    return;
  }
  bins.add(
    "carbon",
    sweepTube(splinePoints([at(0, 0.002, -0.047), at(0, 0.003, 0), at(0, 0, 0.041)], 8), {
      radial: 16,
      n: 3.2,
      caps: true,
      color: carbon,
      w: (t) => 0.033 - 0.008 * t ** 2,
      d: (t) => 0.0095 - 0.0035 * smoothStep(0.5, 1, t) - 0.002 * (1 - smoothStep(0, 0.2, t)),
    }),
    colouredBox(0.04, 0.014, 0.012, at(0, 0.008, -0.045), grey),
  );
  bins.add(
    "metal",
    sweepTube(splinePoints([at(0, 0.0125, -0.02), at(0, 0.0125, 0.022)], 2), {
      radial: 12,
      n: 4,
      w: 0.022,
      d: 0.0018,
      color: silver,
      caps: true,
    }),
  );
}
