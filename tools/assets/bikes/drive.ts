import { type BufferGeometry, Vector3 } from "three";
import { at, chainPitch, pitchRadius } from "../../../src/world/riders/bikes/bikeGeometry";
import { type DetailSpec, levelPick } from "../../../src/world/riders/bikes/detail";
import { resampleLoop, type SidePoint } from "../../../src/world/riders/bikes/paths";
import { ringStack, toothedRing } from "../../../src/world/riders/bikes/rings";
import { type ChainCircle, chainPath } from "../../../src/world/riders/bikes/road/chain";
import { sweepTube } from "../../../src/world/riders/bikes/sweepTube";
import { colouredBox, tubeBetween } from "../../../src/world/riders/bikes/tubes";
import { colours } from "./colours";
import { across, pipe } from "./tubes";
import type { Pieces, Workbench } from "./workbench";

interface CrankForm {
  teeth: number;
  /** Where the chainring stands across the bike. */
  ringX: number;
  arm: number;
  ring: number;
  /** Whether the arms are round like those of old steel, or else broad and flat like forged ones. */
  isRound?: boolean;
  /** Whether a closed case hides the chainring, which is then left out. */
  isCovered?: boolean;
}

/** Arms, axle and chainring, around the bottom bracket. */
export function buildCrank(
  { crank, layout: { crankLength, pedalX }, detail }: Workbench,
  { teeth, ringX, arm, ring, isRound = false, isCovered }: CrankForm,
): void {
  const { hi, hd } = detail;
  const isMetal = arm !== colours.carbon && arm !== colours.black;
  const tip = pedalX - 0.047;
  const root = Math.min(tip - 0.006, 0.055);
  for (const side of [1, -1]) {
    crank.add(
      isMetal ? "metal" : "carbon",
      pipe(
        detail,
        [at(side * root, side * -0.004, 0), at(side * tip, side * (crankLength + 0.002), 0)],
        isRound ? 0.0085 : (t) => 0.0078 - 0.001 * t,
        arm,
        {
          d: isRound ? 0.0085 : (t) => 0.0155 - 0.005 * t,
          n: isRound ? 2 : 3,
          segments: levelPick(detail, 1, 1, 4),
          caps: true,
        },
      ),
      across(detail, at(0, 0, 0), side * (root - 0.011), side * (root + 0.009), 0.0185, arm, 0.0165),
    );
    if (!hi) continue;
    crank.add(
      isMetal ? "metal" : "carbon",
      across(detail, at(0, side * crankLength, 0), side * (tip - 0.009), side * (tip + 0.009), 0.0128, arm),
    );
    if (hd)
      crank.add(
        "metal",
        across(detail, at(0, 0, 0), side * (root + 0.008), side * (root + 0.0115), 0.0095, colours.darkMetal),
      );
  }
  if (isCovered) return;
  if (!hi) {
    crank.add(
      "metal",
      ringStack(
        [
          [0.02, ringX - 0.002],
          [pitchRadius(teeth), ringX - 0.002],
          [pitchRadius(teeth), ringX + 0.002],
          [0.02, ringX + 0.002],
        ],
        10,
        () => ring,
      ),
    );
    return;
  }
  crank.add("metal", across(detail, at(0, 0, 0), -root, root, 0.0115, colours.darkMetal));
  const inner = pitchRadius(teeth) - 0.017;
  if (hd) crank.add("metal", toothedRing(teeth, ringX, 0.0032, inner, -1, true, ring, ring));
  else
    crank.add(
      "metal",
      ringStack(
        [
          [inner, ringX - 0.0016],
          [inner + 0.017, ringX - 0.0016],
          [inner + 0.017, ringX + 0.0016],
          [inner, ringX + 0.0016],
        ],
        26,
        () => ring,
      ),
    );
  for (let k = 0; k < 5; k++) {
    const angle = (k / 5) * 2 * Math.PI + Math.PI;
    const along = (x: number, radius: number) => at(x, radius * Math.cos(angle), radius * Math.sin(angle));
    crank.add(
      isMetal ? "metal" : "carbon",
      sweepTube([along(-root + 0.004, 0.01), along(ringX - 0.003, inner + 0.006)], {
        radial: hd ? 8 : 4,
        n: 3,
        w: 0.0032,
        d: (t) => 0.0105 - 0.0035 * t,
        color: arm,
        caps: hd,
      }),
    );
    if (hd)
      crank.add(
        "metal",
        tubeBetween(
          along(ringX - 0.0075, inner + 0.004),
          along(ringX - 0.004, inner + 0.004),
          0.0042,
          0.0042,
          8,
          colours.silver,
        ),
      );
  }
}

/** Turns the round section of a tube with four sides into a square, for chains and belts. */
const square = (_x: number, _y: number, _t: number, angle: number): [number, number] => [
  Math.SQRT2 * Math.cos(angle + Math.PI / 4),
  Math.SQRT2 * Math.sin(angle + Math.PI / 4),
];

/**
 * Builds a chain around its wheels, which are given as seen from the side; `xAt` says where it runs across the bike.
 */
export function chain(
  detail: DetailSpec,
  circles: readonly ChainCircle[],
  xAt: (z: number) => number,
  simple = 0x6d7177,
): BufferGeometry[] {
  const { hi, hd } = detail;
  const onChain = ({ z, y }: SidePoint) => at(xAt(z), y, z);
  const line = chainPath(circles);
  if (!hi) {
    const [first, second] = [line[0], line[1]].map(onChain);
    const [front, back] = [circles[1], circles[2] ?? circles[0]].map(({ z, y, radius }) =>
      onChain({ z, y: y - radius }),
    );
    return [
      tubeBetween(first, second, 0.004, 0.004, 3, simple, false),
      tubeBetween(front, back, 0.004, 0.004, 3, simple, false),
    ];
  }
  const length = line.reduce((sum, { z, y }, i) => sum + Math.hypot(z - line.at(i - 1)!.z, y - line.at(i - 1)!.y), 0);
  const links = 2 * Math.round(length / chainPitch / (hd ? 2 : 5));
  const isOuter = (t: number) => Math.round(t * links) % 2 === 0;
  return [
    sweepTube(resampleLoop(line, links).pts.map(onChain), {
      radial: 4,
      closed: true,
      d: 0.0041,
      w: hd ? (t) => (isOuter(t) ? 0.0042 : 0.0024) : 0.0033,
      warp: square,
      color: (t) => (isOuter(t) ? 0xa7acb2 : 0x55595f),
    }),
  ];
}

/** A toothed belt between crank and hub: black, quiet, and never oiled. */
export function belt(detail: DetailSpec, circles: readonly ChainCircle[], x: number): BufferGeometry[] {
  if (!detail.hi) return chain(detail, circles, () => x, colours.black);
  const line = resampleLoop(chainPath(circles), levelPick(detail, 0, 44, 96)).pts;
  return [
    sweepTube(
      line.map(({ z, y }) => at(x, y, z)),
      { radial: 4, closed: true, w: 0.0055, d: 0.0022, warp: square, color: colours.black },
    ),
  ];
}

/** Middles of the derailleur's two jockey wheels, counted from the rear axle. */
const jockeys = { upper: { z: -0.008, y: -0.072 }, lower: { z: 0.03, y: -0.158 } };

/** Returns the wheels that a chain with a derailleur runs around: cog, chainring and both jockey wheels. */
export function shiftedChain(
  { rearAxle, bottomBracket }: Workbench["layout"],
  cog: number,
  ring: number,
): ChainCircle[] {
  const behind = ({ z, y }: SidePoint, radius: number, direction: 1 | -1): ChainCircle => ({
    z: rearAxle.z + z,
    y: rearAxle.y + y,
    radius,
    direction,
  });
  return [
    behind({ z: 0, y: 0 }, pitchRadius(cog), 1),
    { z: bottomBracket.z, y: bottomBracket.y, radius: pitchRadius(ring), direction: 1 },
    behind(jockeys.lower, pitchRadius(12), 1),
    behind(jockeys.upper, pitchRadius(12), -1),
  ];
}

/** Builds the rear derailleur; `x` is where the chain runs across the bike. */
export function buildDerailleur({ frame, layout: { rearAxle }, detail }: Workbench, x: number): void {
  const [upper, lower] = [jockeys.upper, jockeys.lower].map(({ z, y }) => at(x, y, z).add(rearAxle));
  if (!detail.hi) {
    frame.add("carbon", colouredBox(0.014, 0.1, 0.026, upper.clone().lerp(lower, 0.5), colours.carbon));
    return;
  }
  const from = (left: number, y: number, z: number) => at(left, y, z).add(rearAxle);
  const body = [
    from(-0.072, -0.012, -0.006),
    from(-0.083, -0.03, -0.034),
    from(-0.078, -0.058, -0.038),
    at(x - 0.012, upper.y + 0.006, upper.z - 0.006),
  ];
  frame.add(
    "carbon",
    pipe(detail, body, (t) => 0.009 + 0.003 * Math.sin(Math.PI * t), colours.carbon, {
      n: 3,
      d: (t) => 0.011 + 0.004 * Math.sin(Math.PI * t),
      segments: levelPick(detail, 2, 4, 9),
      radial: levelPick(detail, 4, 6, 10),
      caps: true,
    }),
  );
  const down = lower.clone().sub(upper).normalize();
  for (const side of [-0.0074, 0.0074]) {
    const plate = [upper.clone().addScaledVector(down, -0.022), lower.clone().addScaledVector(down, 0.022)].map(
      (point) => point.setX(x + side),
    );
    frame.add(
      "carbon",
      pipe(detail, plate, 0.0011, side < 0 ? colours.carbon : colours.grey, {
        d: (t) => 0.021 * Math.max(0.02, 1 - (2 * t - 1) ** 6) ** 0.3,
        segments: levelPick(detail, 1, 4, 8),
        radial: levelPick(detail, 4, 4, 8),
        caps: true,
      }),
    );
  }
  for (const middle of [upper, lower]) {
    const wheel = detail.hd
      ? toothedRing(12, 0, 0.0034, 0.008, -1, false, 0x2b2d32, 0x3a3d43)
      : ringStack(
          [
            [0.004, -0.0017],
            [0.026, -0.0017],
            [0.026, 0.0017],
          ],
          8,
          () => 0x2f3237,
        );
    frame.add(
      "metal",
      wheel.translate(middle.x, middle.y, middle.z),
      across(detail, middle, x - 0.0092, x + 0.0092, 0.0045, colours.silver),
    );
  }
}

/** A single sprocket, on the rear wheel. */
export function sprocket({ hi, hd }: DetailSpec, teeth: number, x: number, colour = colours.steel): BufferGeometry[] {
  if (hd) return [toothedRing(teeth, x, 0.0028, 0.016, -1, true, colour, colour)];
  return hi
    ? [
        ringStack(
          [
            [0.016, x - 0.0015],
            [pitchRadius(teeth), x - 0.0015],
            [pitchRadius(teeth), x + 0.0015],
            [0.016, x + 0.0015],
          ],
          14,
          () => colour,
        ),
      ]
    : [];
}

/**
 * Builds the sprockets, from the largest, next to the spokes, to the smallest. `inner` is where the largest stands
 * across the bike, `step` the distance to the next.
 */
export function cassette(detail: DetailSpec, teeth: readonly number[], inner: number, step = 0.0042): BufferGeometry[] {
  const rings = teeth.map((count, i) => ({ radius: pitchRadius(count) + 0.001, x: inner - i * step }));
  if (!detail.hi)
    return [
      ringStack(
        [
          [0.02, rings.at(-1)!.x],
          [rings[0].radius, rings[0].x],
        ],
        8,
        () => 0x33363b,
      ),
    ];
  const profile = rings.toReversed().flatMap(
    ({ radius, x }) =>
      [
        [radius, x - 0.0009],
        [radius - 0.001, x + 0.0009],
      ] as const,
  );
  return [
    ringStack([[0.013, rings.at(-1)!.x - 0.002], ...profile, [0.02, inner + 0.001]], detail.hd ? 24 : 10, (entry) =>
      entry % 2 === 0 ? 0x5a5f66 : colours.silver,
    ),
  ];
}

/** The flat pedal of everyday bikes: two rubber blocks with reflectors on a steel axle. */
export function buildBlockPedal(pieces: Pieces, detail: DetailSpec, side: 1 | -1, rubber = colours.tyre): void {
  if (!detail.hi) {
    pieces.add("rubber", colouredBox(0.085, 0.022, 0.074, at(0, 0, 0), rubber));
    return;
  }
  pieces.add("metal", across(detail, at(0, 0, 0), side * -0.056, side * 0.046, 0.006, colours.silver));
  for (const end of [1, -1]) {
    pieces.add(
      "rubber",
      sweepTube([at(-0.04, 0, end * 0.0255), at(0.04, 0, end * 0.0255)], {
        radial: detail.hd ? 12 : 6,
        n: 5,
        side: new Vector3(0, 1, 0),
        w: 0.0118,
        d: 0.0125,
        color: rubber,
        caps: true,
      }),
    );
    pieces.add("metal", colouredBox(0.002, 0.019, 0.074, at(end * 0.0425, 0, 0), colours.darkMetal));
    if (detail.hd) {
      pieces.add("carbon", colouredBox(0.052, 0.0135, 0.003, at(0, 0, end * 0.0385), colours.amber));
      for (const x of [-0.024, -0.008, 0.008, 0.024])
        for (const up of [1, -1])
          pieces.add("rubber", colouredBox(0.004, 0.0016, 0.02, at(x, up * 0.012, end * 0.0255), 0x313237));
    }
  }
}
