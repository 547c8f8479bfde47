import type { BufferGeometry } from "three";
import { at } from "../../../src/world/riders/bikes/bikeGeometry";
import { colouredGeometry } from "../../../src/world/riders/bikes/colouredGeometry";
import { type DetailSpec, levelPick } from "../../../src/world/riders/bikes/detail";
import { ringStack } from "../../../src/world/riders/bikes/rings";
import { buildRotor } from "../../../src/world/riders/bikes/road/buildWheel";
import { sweepTube } from "../../../src/world/riders/bikes/sweepTube";
import { colouredBox, tubeBetween } from "../../../src/world/riders/bikes/tubes";
import { colours } from "./colours";
import type { Pieces } from "./workbench";

export interface WheelForm {
  radius: number;
  tyreWidth: number;
  tyre?: number;
  /** Colour of the tyre's sides, from the rim up to its tread. */
  wall?: number;
  /** Whether a thin line on each side shines in headlights. */
  hasReflexLine?: boolean;
  /** Blocks on the tread, as for gravel. */
  hasKnobs?: boolean;
  rimDepth: number;
  rimWidth: number;
  rim: number;
  /** Letters on the rim's sides. */
  decal?: number;
  spokes: number;
  spoke?: number;
  hub: Hub;
  /** Where a brake disc stands across the bike; without it there is none. */
  discX?: number;
}

interface Hub {
  /** Half of the distance between the ends of the fork, or of the frame's stays, that hold the hub. */
  half: number;
  /** The two flanges that hold the spokes: their places across the bike, and their radius. */
  flanges: readonly [right: number, left: number];
  flange: number;
  body: number;
  colour: number;
}

export const hubs = {
  plain: { half: 0.049, flanges: [-0.032, 0.032], flange: 0.021, body: 0.0125, colour: colours.silver },
  /** Makes the current for the lamps. */
  dynamo: { half: 0.049, flanges: [-0.027, 0.027], flange: 0.031, body: 0.0285, colour: colours.silver },
  /** With gears or a coaster brake inside. */
  gears: { half: 0.062, flanges: [-0.027, 0.029], flange: 0.036, body: 0.032, colour: colours.silver },
  disc: { half: 0.049, flanges: [-0.034, 0.03], flange: 0.024, body: 0.0135, colour: colours.black },
  /** With a disc on the left and a cassette on the right. */
  discRear: { half: 0.064, flanges: [-0.018, 0.033], flange: 0.026, body: 0.0145, colour: colours.black },
} as const satisfies Record<string, Hub>;

type Profile = readonly (readonly [radius: number, x: number])[];

/** Builds tyre, rim, spokes and hub around the axle, which is the origin. */
export function buildWheel(pieces: Pieces, detail: DetailSpec, form: WheelForm): void {
  buildTyre(pieces, detail, form);
  buildRim(pieces, detail, form);
  buildHub(pieces, detail, form.hub);
  // In their simplest form, bikes have a see-through veil in place of spokes, which `BlobShadow` draws.
  if (!detail.hi) return;
  buildSpokes(pieces, detail, form);
  if (form.discX !== undefined) buildRotor(pieces, detail, form.discX);
}

function buildTyre(
  pieces: Pieces,
  detail: DetailSpec,
  { radius, tyreWidth, tyre = colours.tyre, wall = tyre, hasReflexLine, hasKnobs }: WheelForm,
): void {
  const section = tyreWidth / 2;
  const steps = levelPick(detail, 2, 6, hasKnobs ? 8 : 12);
  const degreesAt = (entry: number) => -132 + (264 * entry) / steps;
  const profile: Profile = Array.from({ length: steps + 1 }, (_, k) => {
    const angle = (degreesAt(k) * Math.PI) / 180;
    return [radius - section + section * Math.cos(angle), section * Math.sin(angle)];
  });
  pieces.add(
    "rubber",
    ringStack(profile, detail.wheel, (entry) => {
      const side = Math.abs(degreesAt(entry));
      if (hasReflexLine && detail.hd && Math.abs(side - 88) < 5) return colours.reflex;
      return side > 52 ? wall : tyre;
    }),
  );
  if (!hasKnobs || !detail.hd) return;
  // Two rows of blocks on each shoulder, those of one row beside the gaps of the other.
  const around = 60;
  for (const [row, [turnDeg, length, width]] of (
    [
      [46, 0.019, 0.0068],
      [20, 0.016, 0.0062],
      [-20, 0.016, 0.0062],
      [-46, 0.019, 0.0068],
    ] as const
  ).entries()) {
    for (let k = 0; k < around; k++) {
      const block = tread(width, length)
        .translate(0, section - 0.0008, 0)
        .rotateZ((-turnDeg * Math.PI) / 180)
        .translate(0, radius - section, 0);
      pieces.add("rubber", block.rotateX(((k + (row % 2) / 2) / around) * 2 * Math.PI));
    }
  }
}

/** Builds one block in the shape of a low roof: there are hundreds of blocks, so each has few triangles. */
function tread(width: number, length: number): BufferGeometry {
  const [x, z, height] = [width / 2, length / 2, 0.0042];
  const corners = [-x, 0, -z, x, 0, -z, x, 0, z, -x, 0, z, -0.8 * x, height, 0, 0.8 * x, height, 0];
  return colouredGeometry(
    corners,
    Array<number>(6).fill(0x1a1b1d),
    [0, 4, 1, 1, 4, 5, 3, 2, 4, 2, 5, 4, 0, 3, 4, 1, 5, 2],
  );
}

function buildRim(
  pieces: Pieces,
  detail: DetailSpec,
  { radius, tyreWidth, rimDepth, rimWidth, rim, decal }: WheelForm,
): void {
  const [outer, half] = [radius - 0.82 * tyreWidth, rimWidth / 2];
  const inner = outer - rimDepth;
  const isDeep = rimDepth > 0.035;
  const deepSide: Profile = [
    [outer, half],
    [outer - 0.006, half + 0.001],
    [outer - 0.0065, half + 0.001],
    [outer - 0.3 * rimDepth, 1.06 * half],
    [outer - 0.62 * rimDepth, 0.94 * half],
    [inner + 0.1 * rimDepth, 0.45 * half],
  ];
  const flatSide: Profile = [
    [outer, half],
    [outer - 0.002, half + 0.0008],
    [inner + 0.28 * rimDepth, 0.94 * half],
    [inner + 0.05 * rimDepth, 0.55 * half],
  ];
  const side: Profile = detail.hd
    ? isDeep
      ? deepSide
      : flatSide
    : detail.hi
      ? [
          [outer, half],
          [inner + 0.35 * rimDepth, 0.94 * half],
          [inner, 0.45 * half],
        ]
      : [[outer, half]];
  const profile: Profile = [
    ...side,
    ...(detail.hi ? [] : [[inner, 0] as const]),
    ...side.toReversed().map(([at, x]) => [at, -x] as const),
  ];
  const fromEdge = (entry: number) => Math.min(entry, profile.length - 1 - entry);
  /** Colour of the edge that sets a deep rim off from its tyre. */
  const edge = levelPick(detail, 0x4a4e55, 0x777c83, colours.silver);
  const letters = (entry: number, angle: number) =>
    decal !== undefined &&
    isDeep &&
    detail.hi &&
    angle % Math.PI > 0.5 &&
    angle % Math.PI < 1 &&
    [1, 2].includes(fromEdge(entry) - (detail.hd ? 2 : 0));
  const colourOf = (entry: number, angle: number) =>
    letters(entry, angle) ? decal! : isDeep && fromEdge(entry) < (detail.hd ? 2 : 1) ? edge : rim;
  pieces.add(rim === colours.rim || isDeep ? "carbon" : "metal", ringStack(profile, detail.wheel, colourOf));
}

function buildHub(
  pieces: Pieces,
  detail: DetailSpec,
  { half, flanges: [right, left], flange, body, colour }: Hub,
): void {
  const edge = 0.0022;
  const profile: Profile = detail.hi
    ? [
        [0.005, -half],
        [0.0095, -half + 0.003],
        [0.011, right - 0.008],
        [flange * 0.8, right - edge - 0.001],
        [flange, right - edge],
        [flange, right + edge],
        [body + 0.001, right + edge + 0.002],
        [body, (right + left) / 2],
        [body + 0.001, left - edge - 0.002],
        [flange, left - edge],
        [flange, left + edge],
        [flange * 0.8, left + edge + 0.001],
        [0.011, left + 0.008],
        [0.0095, half - 0.003],
        [0.005, half],
      ]
    : [
        [0.008, -half],
        [flange, right],
        [flange, left],
        [0.008, half],
      ];
  pieces.add(
    "metal",
    ringStack(profile, detail.hd ? 18 : detail.cyl, () => colour),
  );
}

function buildSpokes(pieces: Pieces, detail: DetailSpec, form: WheelForm): void {
  const {
    radius,
    tyreWidth,
    rimDepth,
    hub: {
      flanges: [right, left],
      flange,
    },
    spokes,
    spoke = colours.steel,
    rim,
  } = form;
  const inner = radius - 0.82 * tyreWidth - rimDepth;
  // Thicker in simple forms: from afar, thin spokes would flicker.
  const thickness = detail.hd ? 0.0011 : 0.0014;
  const onRing = (x: number, from: number, angle: number) => at(x, from * Math.cos(angle), from * Math.sin(angle));
  for (let k = 0; k < spokes; k++) {
    const angle = (k / spokes) * 2 * Math.PI;
    const side = k % 2 ? -1 : 1;
    // Spokes leave the hub along its edge, every second one of a side the other way round, so that they cross.
    const hole = onRing(side > 0 ? left : right, flange - 0.003, angle + (Math.floor(k / 2) % 2 ? -1.1 : 1.1));
    const end = onRing(0.002 * side, inner + 0.003, angle);
    pieces.add(
      "metal",
      sweepTube([hole, end], { radial: detail.hd ? 4 : 3, w: thickness, d: thickness, color: spoke }),
    );
    if (detail.hd)
      pieces.add(
        "metal",
        tubeBetween(end.clone().lerp(hole, 0.014 / end.distanceTo(hole)), end, 0.0017, 0.002, 4, colours.silver, false),
      );
  }
  if (!detail.hd) return;
  const valve = (from: number, to: number, thickness: number, colour: number) =>
    tubeBetween(at(0, inner - from, 0), at(0, inner - to, 0), thickness, thickness * 0.9, 6, colour).rotateX(
      Math.PI / spokes,
    );
  pieces.add("metal", valve(-0.002, 0.014, 0.003, rim === colours.rim ? colours.black : colours.silver));
  pieces.add("carbon", valve(0.013, 0.026, 0.0036, colours.black));
}

/** Yellow plates between the spokes, as the law wants them in Germany. */
export function buildSpokeReflectors(pieces: Pieces, { hi, hd }: DetailSpec, radius: number): void {
  if (!hi) return;
  for (const turn of [0.4, 0.4 + Math.PI]) {
    const plate = (width: number, height: number, length: number, colour: number) =>
      colouredBox(width, height, length, at(0, 0.7 * radius, 0), colour).rotateX(turn);
    pieces.add(
      "carbon",
      plate(0.012, 0.024, 0.088, colours.amber),
      ...(hd ? [plate(0.0135, 0.014, 0.076, 0xf4b63a)] : []),
    );
  }
}
