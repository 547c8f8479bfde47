import { at, palette, rotorX } from "../bikeGeometry";
import { type BikeColours, decalColour, type DetailSpec, levelPick } from "../detail";
import type { PartBins, PieceTaker } from "../partBins";
import { ringStack } from "../rings";
import { sweepTube } from "../sweepTube";
import { tubeBetween } from "../tubes";
import { buildCassette } from "./buildCassette";

const degrees = 180 / Math.PI;
const spokePaint = 0x2b2d31;
/**
 * Segments around a wheel. Plain bikes have more than their level of detail says, as wheels would otherwise look like
 * polygons from afar, before anything else does.
 */
const segmentsOf = ({ hi, wheel }: DetailSpec) => (hi ? wheel : 28);

type Profile = readonly (readonly [radius: number, x: number])[];

/** Builds a wheel about its axle, which runs along X. */
export function buildWheel(bins: PartBins, colours: BikeColours, detail: DetailSpec, isRear: boolean): void {
  buildTyre(bins, colours, detail);
  buildRim(bins, colours, detail);
  const flanges = isRear ? ([-0.019, 0.034] as const) : ([-0.034, 0.034] as const);
  const discX = isRear ? rotorX.rear : rotorX.front;
  buildHub(bins, detail, isRear ? 0.071 : 0.05, flanges, discX);
  // Plain bikes have a see-through veil in place of spokes, drawn by `BlobShadow`.
  if (detail.hi) {
    buildSpokes(bins, detail, flanges);
    buildRotor(bins, detail, discX);
  }
  if (detail.hd) bins.add("metal", tubeBetween(at(0, 0.2655, 0), at(0, 0.2315, 0), 0.0028, 0.0024, 8, palette.silver));
  if (isRear) buildCassette(bins, detail);
}

function buildTyre(bins: PartBins, { tan }: BikeColours, detail: DetailSpec): void {
  const steps = levelPick(detail, 2, 6, 10);
  const around = (entry: number) => (-130 + (260 * entry) / steps) / degrees;
  const profile: Profile = Array.from({ length: steps + 1 }, (_, k) => [
    0.3255 + 0.0145 * Math.cos(around(k)),
    0.0145 * Math.sin(around(k)),
  ]);
  bins.add(
    "rubber",
    ringStack(profile, segmentsOf(detail), (entry, angle) => {
      const side = Math.abs(around(entry)) * degrees;
      const turn = angle * degrees;
      if (tan && side > 62) return palette.tan;
      if (!detail.hd) return palette.tyre;
      if (side > 74 && side < 100) return turn % 30 < 14 ? 0x2c2d31 : palette.tyre;
      if (side < 12) return 0x1a1b1d;
      if (side > 24 && side < 52) return (2 * turn) % 3 < 1.5 ? 0x242528 : 0x1e1f22;
      return palette.tyre;
    }),
  );
}

const mirrored = (half: Profile, middle: readonly [number, number]): Profile => [
  ...half,
  middle,
  ...half.toReversed().map(([radius, x]) => [radius, -x] as const),
];
const rims: readonly Profile[] = [
  mirrored([[0.3175, 0.013]], [0.2615, 0]),
  mirrored(
    [
      [0.3175, 0.0138],
      [0.3085, 0.0146],
      [0.278, 0.0125],
    ],
    [0.2615, 0],
  ),
  mirrored(
    [
      [0.3185, 0.0135],
      [0.31, 0.0143],
      [0.296, 0.0148],
      [0.28, 0.0132],
      [0.267, 0.0085],
    ],
    [0.2615, 0],
  ),
];

function buildRim(bins: PartBins, colours: BikeColours, detail: DetailSpec): void {
  const profile = rims[detail.lvl];
  const decal = decalColour(colours);
  const isOneOf = (entry: number, of: number) => entry === of || entry === profile.length - 1 - of;
  bins.add(
    "carbon",
    ringStack(profile, segmentsOf(detail), (entry, angle) => {
      const turn = (angle * degrees) % 180;
      if (detail.hi && isOneOf(entry, detail.hd ? 3 : 1) && turn >= 30 && turn <= 50) return decal;
      // A bright edge parts the rim from the tyre.
      if (isOneOf(entry, 0)) return detail.hi ? palette.silver : 0x4a4e55;
      return detail.hd && isOneOf(entry, 1) ? 0x232428 : palette.rim;
    }),
  );
}

function buildHub(
  bins: PartBins,
  detail: DetailSpec,
  half: number,
  [inner, outer]: readonly [number, number],
  discX: number,
): void {
  const profile: Profile = detail.hi
    ? [
        [0.009, -half],
        [0.016, -half],
        [0.016, inner - 0.006],
        [0.025, inner - 0.003],
        [0.025, inner + 0.003],
        [0.016, inner + 0.008],
        [0.016, outer - 0.008],
        [0.025, outer - 0.003],
        [0.025, outer + 0.003],
        [0.021, outer + 0.006],
        [0.023, discX - 0.004],
        [0.016, half],
        [0.009, half],
      ]
    : [
        [0.016, -half],
        [0.022, inner],
        [0.016, 0],
        [0.022, outer],
        [0.016, half],
      ];
  bins.add(
    "metal",
    ringStack(profile, levelPick(detail, 6, 6, 20), (entry) =>
      detail.hi && [3, 4, 7, 8].includes(entry) ? palette.darkMetal : 0x34373c,
    ),
  );
}

function buildSpokes(bins: PartBins, detail: DetailSpec, [inner, outer]: readonly [number, number]): void {
  const onRing = (x: number, radius: number, angle: number) =>
    at(x, radius * Math.cos(angle), radius * Math.sin(angle));
  for (let k = 0; k < 24; k++) {
    const angle = (k / 24) * 2 * Math.PI;
    const s = k % 2 ? -1 : 1;
    const hub = onRing(s > 0 ? outer : inner, 0.022, angle + (Math.floor(k / 2) % 2 ? -0.5 : 0.5));
    const rim = onRing(0.0016 * s, 0.2675, angle);
    bins.add(
      "metal",
      sweepTube([hub, rim], { radial: levelPick(detail, 3, 3, 6), w: 0.0007, d: 0.0013, color: spokePaint }),
    );
    if (!detail.hd) continue;
    const nipple = rim.clone().lerp(hub, 0.012 / rim.distanceTo(hub));
    bins.add(
      "metal",
      tubeBetween(nipple, rim, 0.0017, 0.0017, 4, palette.silver, false),
      tubeBetween(at(0.0025 * s, 0, 0).add(hub), at(0.0005 * s, 0, 0).add(hub), 0.0022, 0.0022, 6, spokePaint, false),
    );
  }
}

export function buildRotor(bins: PieceTaker, detail: DetailSpec, x: number): void {
  const { hd } = detail;
  const [left, right] = [x - 0.0009, x + 0.0009];
  const profile: Profile = hd
    ? [
        [0.0635, left],
        [0.071, left],
        [0.08, left],
        [0.08, right],
        [0.071, right],
        [0.0635, right],
        [0.0635, left],
      ]
    : [
        [0.0635, left],
        [0.08, left],
        [0.08, right],
        [0.0635, right],
        [0.0635, left],
      ];
  const segments = hd ? 36 : 20;
  const [edge, hole] = hd
    ? [
        [2, 3],
        [1, 4],
      ]
    : [[1, 2], []];
  bins.add(
    "metal",
    ringStack(profile, segments, (entry, angle) => {
      if (edge.includes(entry)) return 0x8e949b;
      return hole.includes(entry) && Math.round((angle / (2 * Math.PI)) * segments) % 3 === 0
        ? 0x3a3e44
        : palette.silver;
    }),
  );
  for (let k = 0; k < 6; k++) {
    const angle = (k / 6) * 2 * Math.PI + 0.2;
    const arm = [
      at(x, 0.024 * Math.cos(angle), 0.024 * Math.sin(angle)),
      at(x, 0.066 * Math.cos(angle + 0.38), 0.066 * Math.sin(angle + 0.38)),
    ];
    bins.add("metal", sweepTube(arm, { radial: 4, n: 4, w: 0.0012, d: 0.0045, color: 0x2e3136 }));
  }
  bins.add(
    "metal",
    tubeBetween(at(x - 0.003, 0, 0), at(x + 0.003, 0, 0), 0.026, 0.026, levelPick(detail, 6, 10, 20), 0x2e3136),
  );
}
