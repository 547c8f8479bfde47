import type { Group } from "three";
import { clamp } from "../../../../core/numbers";
import type { Steps } from "../../../../core/steps";
import type { Point } from "../../../mesh/polygons";
import type { StoneCellSpec } from "../../stone/stoneCells";
import { assembleLandmark, type LandmarkBuilderSet, landmarkBuilders } from "../kit/assembleLandmark";
import { lantern } from "../kit/details";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import type { PlacedLandmark } from "../siting/placedLandmark";
import type { LandmarkPlan } from "./landmarkBuilder";

const { stone, stoneLight, iron } = landmarkPalette;
const { rough, rubble, fine, plain, pave } = landmarkTiles;
/** Colours of the arches' stones, used alternately. They are hewn smooth: the wall's joints end at them. */
const voussoirs = [0xb2a997, 0x9e9586] as const;
const soffitColour = 0x8f877a;

/** Half the width of its walls: they stand just outside the road's own deck. */
const halfM = 5.9;
const deckM = 1.2;
const pierHalfM = 1.1;
const ringM = 0.75;
const abutmentM = 5;
const footM = 2;
const sides = [-1, 1] as const;

/**
 * One arch. Its middle and half its span are metres along the path; its curve begins at the height `spring` and rises
 * by `rise`.
 */
export interface BridgeArch {
  middle: number;
  half: number;
  spring: number;
  rise: number;
}

/** The line that a bridge follows. Places count in metres along its path, to the right of it, and above its base. */
class BridgeLine {
  readonly #path: readonly (readonly number[])[];
  readonly step: number;
  readonly length: number;
  readonly from: number;
  readonly to: number;
  /** The ends of the span, with the middle of each pier between them. */
  readonly stops: readonly number[];

  constructor({ path = [], p = {} }: PlacedLandmark) {
    const { sa = 0, sb = Infinity, piers = 1, step = 1.5 } = p;
    this.#path = path;
    this.step = step;
    this.length = (path.length - 1) * step;
    this.from = Math.max(0, sa);
    this.to = Math.min(this.length, sb);
    this.stops = Array.from({ length: piers + 2 }, (_, k) => this.from + ((this.to - this.from) * k) / (piers + 1));
  }

  road(s: number): number {
    return this.#value(s, 2);
  }
  ground(s: number): number {
    return this.#value(s, 5);
  }
  /** The underside of the deck. */
  deck(s: number): number {
    return this.road(s) - deckM;
  }

  at(s: number, right: number, y: number): Point {
    return [this.#value(s, 0) - this.#value(s, 4) * right, y, this.#value(s, 1) + this.#value(s, 3) * right];
  }

  /** A direction: `along` metres along the path and `up` metres up. */
  way(s: number, along: number, up: number): Point {
    return [this.#value(s, 3) * along, up, this.#value(s, 4) * along];
  }

  #value(s: number, column: number): number {
    const at = clamp(s, 0, this.length) / this.step;
    const k = Math.min(Math.floor(at), this.#path.length - 2);
    return this.#path[k][column] + (this.#path[k + 1][column] - this.#path[k][column]) * (at - k);
  }
}

/**
 * The arch between two stops, as high as the deck and the ground let it be. Undefined where the stops are too close.
 */
function archBetween(line: BridgeLine, k: number): BridgeArch | undefined {
  const { stops } = line;
  const from = stops[k] + (k > 0 ? pierHalfM : 0);
  const to = stops[k + 1] - (k + 2 < stops.length ? pierHalfM : 0);
  const half = (to - from) / 2;
  if (half < 0.5) return undefined;
  const samples = Array.from({ length: 9 }, (_, i) => from + ((to - from) * i) / 8);
  const crown = Math.min(...samples.map((s) => line.deck(s))) - ringM;
  const low = Math.min(...samples.map((s) => line.ground(s)));
  const rise = Math.max(0.6, Math.min(0.92 * half, crown - low - 0.4));
  return { middle: (from + to) / 2, half, spring: crown - rise, rise };
}

export function bridgeArches(placement: PlacedLandmark): (BridgeArch | undefined)[] {
  const line = new BridgeLine(placement);
  return line.stops.slice(1).map((_, k) => archBetween(line, k));
}

/** Arches of stone below the road's own deck, with a refuge over each pier. */
export function* buildStoneBridge({ placement, level }: LandmarkPlan): Steps<Group> {
  const set = landmarkBuilders(7101);
  set.stone.sootH = 2;
  const isHigh = level === "high";
  const line = new BridgeLine(placement);
  const arches = bridgeArches(placement);
  for (const arch of arches) {
    if (arch) buildArch(set, line, arch, isHigh);
    yield;
  }
  for (let k = 1; k < line.stops.length - 1; k++) {
    buildPier(set, line, line.stops[k], [arches[k - 1]?.spring ?? 0, arches[k]?.spring ?? 0]);
    buildRefuge(set, line, line.stops[k], isHigh);
    yield;
  }
  buildAbutments(set, line);
  buildCornice(set, line, isHigh);
  if (isHigh) for (const s of [line.from, line.to]) for (const side of sides) endLamp(set, line, s, side);
  yield;
  return yield* assembleLandmark("steinbruecke", set, level);
}

type Heights = readonly [from: number, to: number];

/** The same face on both sides of the bridge, `right` metres from its middle. */
function sideFaces(
  { stone: b }: LandmarkBuilderSet,
  line: BridgeLine,
  [from, to]: Heights,
  low: Heights,
  high: Heights,
  right: number,
  colour: number,
  tile: StoneCellSpec,
): void {
  if (high[0] - low[0] < 0.02 && high[1] - low[1] < 0.02) return;
  for (const side of sides) {
    const face = [
      line.at(from, side * right, low[0]),
      line.at(to, side * right, low[1]),
      line.at(to, side * right, high[1]),
      line.at(from, side * right, high[0]),
    ];
    b.poly(face, colour, tile, { inside: line.at((from + to) / 2, 0, low[0]), vary: 0 });
  }
}

function buildArch(
  set: LandmarkBuilderSet,
  line: BridgeLine,
  { middle, half, spring, rise }: BridgeArch,
  isHigh: boolean,
): void {
  const { stone: b } = set;
  const segments = isHigh ? 25 : 9;
  // From afar, two faces so close to each other would flicker.
  const ringAt = halfM + (isHigh ? 0.06 : 0.2);
  const corner = (k: number) => {
    const rad = (Math.PI * k) / segments;
    const [cos, sin] = [-Math.cos(rad), Math.sin(rad)];
    const lean = Math.hypot(cos / half, sin / rise);
    const [along, up] = [cos / half / lean, sin / rise / lean];
    const [s, y] = [middle + half * cos, spring + rise * sin];
    return { s, y, outS: s + ringM * along, outY: y + ringM * up, inward: line.way(s, -along, -up) };
  };
  for (let k = 0; k < segments; k++) {
    const [near, far] = [corner(k), corner(k + 1)];
    const inside = line.at(middle, 0, spring - 1);
    sideFaces(set, line, [near.s, far.s], [near.y, far.y], [line.deck(near.s), line.deck(far.s)], halfM, stone, rubble);
    const own = b.varyColor(voussoirs[k % 2], 0.08);
    for (const side of sides) {
      const at = (s: number, y: number, right = ringAt) => line.at(s, side * right, y);
      b.poly([at(near.s, near.y), at(far.s, far.y), at(far.outS, far.outY), at(near.outS, near.outY)], own, plain, {
        inside: line.at(middle, 0, near.y),
        vary: 0,
      });
      if (isHigh)
        b.poly(
          [
            at(near.outS, near.outY),
            at(far.outS, far.outY),
            at(far.outS, far.outY, halfM),
            at(near.outS, near.outY, halfM),
          ],
          own,
          plain,
          { inside, vary: 0 },
        );
    }
    const soffit = [
      line.at(near.s, -ringAt, near.y),
      line.at(far.s, -ringAt, far.y),
      line.at(far.s, ringAt, far.y),
      line.at(near.s, ringAt, near.y),
    ];
    const above = line.at((near.outS + far.outS) / 2, 0, (near.outY + far.outY) / 2);
    b.poly(soffit, soffitColour, rough, {
      inside: above,
      normals: [near.inward, far.inward, far.inward, near.inward],
      vary: 0,
    });
  }
  if (!isHigh) return;
  const crown = spring + rise;
  for (const side of sides) {
    const block = [-1, 1].flatMap((end) =>
      [halfM - 0.1, halfM + 0.14].flatMap((right) => [
        line.at(middle + end * 0.36, side * right, crown - 0.1),
        line.at(middle + end * 0.46, side * right, crown + 0.98),
      ]),
    );
    b.hull(
      block,
      [
        [0, 1, 3, 2],
        [4, 5, 7, 6],
        [2, 3, 7, 6],
        [0, 2, 6, 4],
        [1, 3, 7, 5],
      ],
      0xbdb4a2,
      plain,
      { vary: 0.02 },
    );
  }
}

function buildPier(set: LandmarkBuilderSet, line: BridgeLine, s: number, springs: Heights): void {
  const { stone: b } = set;
  const ends: Heights = [s - pierHalfM, s + pierHalfM];
  const foot = Math.min(...ends.map((end) => line.ground(end))) - footM;
  sideFaces(set, line, ends, [foot, foot], [line.deck(ends[0]), line.deck(ends[1])], halfM, stone, rubble);
  ends.forEach((end, i) => {
    if (springs[i] <= foot) return;
    b.poly(
      [
        line.at(end, -halfM, foot),
        line.at(end, halfM, foot),
        line.at(end, halfM, springs[i]),
        line.at(end, -halfM, springs[i]),
      ],
      stone,
      rubble,
      { inside: line.at(s, 0, foot), vary: 0 },
    );
  });
  const top = line.road(s) - 0.02;
  if (top - foot < 1) return;
  // On both sides, the pier ends in an edge that parts the water and carries the refuge.
  for (const side of sides) {
    // The edge reaches in below the parapet. Otherwise, one would see the river through a slit beside the deck.
    const ring = (y: number): Point[] => [
      line.at(ends[0], side * (halfM - 0.3), y),
      line.at(s, side * (halfM + 2), y),
      line.at(ends[1], side * (halfM - 0.3), y),
    ];
    b.hull(
      [...ring(foot), ...ring(top)],
      [
        [0, 1, 4, 3],
        [1, 2, 5, 4],
      ],
      stone,
      rubble,
      { vary: 0.03 },
    );
    b.poly(ring(top), stoneLight, pave, { inside: line.at(s, side * halfM, foot), vary: 0 });
  }
}

function buildRefuge(set: LandmarkBuilderSet, line: BridgeLine, s: number, isHigh: boolean): void {
  const { stone: b } = set;
  const road = line.road(s);
  for (const side of sides) {
    const tip = (y: number) => line.at(s, side * (halfM + 1.75), road + y);
    for (const end of [-1, 1]) {
      const start = (y: number) => line.at(s + end * 0.85 * pierHalfM, side * (halfM + 0.2), road + y);
      b.beam(start(0.47), tip(0.47), 0.4, 0.95, stone, rubble, true);
      if (isHigh) b.beam(start(1), tip(1), 0.55, 0.12, stoneLight, fine, true);
    }
    if (!isHigh) continue;
    // A post where the refuge's two walls meet.
    const [cornerX, , cornerZ] = tip(0);
    b.prism(cornerX, cornerZ, road - 0.02, road + 0.96, 0.3, 0.28, 8, stone, rubble);
    b.prism(cornerX, cornerZ, road + 0.92, road + 1.12, 0.42, 0.38, 8, stoneLight, fine);
    const [x, , z] = line.at(s, side * (halfM + 1.1), 0);
    b.prism(x, z, road - 0.02, road + 0.5, 0.32, 0.28, 8, stoneLight, fine);
    lampPost(set, x, road + 0.5, z, road + 3.6);
  }
}

function lampPost({ stone: b, glow }: LandmarkBuilderSet, x: number, foot: number, z: number, top: number): void {
  b.prism(x, z, foot, top, 0.08, 0.06, 6, iron, plain, { vary: 0 });
  lantern(glow, b, x, top, z, 0.42);
}

function buildAbutments(set: LandmarkBuilderSet, line: BridgeLine): void {
  const { from, to, length } = line;
  for (const [start, end] of [
    [Math.max(0, from - abutmentM), from],
    [to, Math.min(length, to + abutmentM)],
  ]) {
    for (let k = 0; k < 3; k++) {
      const ends: Heights = [start + ((end - start) * k) / 3, start + ((end - start) * (k + 1)) / 3];
      sideFaces(
        set,
        line,
        ends,
        [line.ground(ends[0]) - footM, line.ground(ends[1]) - footM],
        [line.deck(ends[0]), line.deck(ends[1])],
        halfM,
        stone,
        rubble,
      );
    }
  }
}

/** Covers the lower edge of the road's deck. */
function buildCornice({ stone: b }: LandmarkBuilderSet, line: BridgeLine, isHigh: boolean): void {
  const start = Math.max(0, line.from - abutmentM);
  const end = Math.min(line.length, line.to + abutmentM);
  const step = isHigh ? line.step : 2 * line.step;
  for (let s = start; s < end - 0.01; s += step) {
    const next = Math.min(end, s + step);
    const own = b.varyColor(voussoirs[0], 0.03);
    for (const side of sides) {
      const corner = (at: number, right: number, up: number) => line.at(at, side * (halfM + right), line.deck(at) + up);
      const inside = line.at((s + next) / 2, side * (halfM + 0.1), line.deck(s) - 0.07);
      const face = (a: Heights, c: Heights) =>
        b.poly([corner(s, ...a), corner(next, ...a), corner(next, ...c), corner(s, ...c)], own, plain, {
          inside,
          vary: 0,
        });
      face([0.22, -0.28], [0.22, 0.14]);
      face([0, -0.28], [0.22, -0.28]);
      if (isHigh) face([-0.05, 0.14], [0.22, 0.14]);
    }
  }
}

function endLamp(set: LandmarkBuilderSet, line: BridgeLine, s: number, side: number): void {
  const road = line.road(s);
  const foot = Math.min(road - 1.3, line.ground(s) - 1);
  const ring = (y: number) =>
    [
      [-1, -1],
      [1, -1],
      [1, 1],
      [-1, 1],
    ].map(([along, out]) => line.at(s + 0.35 * along, side * (halfM + 0.45 + 0.35 * out), y));
  set.stone.hull(
    [...ring(foot), ...ring(road + 0.4)],
    [
      [0, 1, 5, 4],
      [1, 2, 6, 5],
      [2, 3, 7, 6],
      [3, 0, 4, 7],
      [4, 5, 6, 7],
    ],
    stone,
    fine,
    { vary: 0.03 },
  );
  const [x, , z] = line.at(s, side * (halfM + 0.45), 0);
  lampPost(set, x, road + 0.4, z, road + 3.6);
}
