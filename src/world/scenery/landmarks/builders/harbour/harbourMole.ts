import type { Group } from "three";
import { hexColour, linearColour, mixColours } from "../../../../../core/colour";
import { lerp, smoothStep } from "../../../../../core/easing";
import { seededRandom } from "../../../../../core/random";
import type { Steps } from "../../../../../core/steps";
import type { HeightAt } from "../../../../landscape/buildSite";
import type { Point } from "../../../../mesh/polygons";
import type { StoneCellSpec } from "../../../stone/stoneCells";
import type { StoneMeshBuilder } from "../../../stone/stoneMeshBuilder";
import { assembleLandmark, type LandmarkBuilderSet, landmarkBuilders } from "../../kit/assembleLandmark";
import { harbourLights, landmarkPalette, landmarkTiles } from "../../kit/landmarkPalette";
import { quarryBlock } from "../../kit/quarryBlock";
import type { LandmarkPlan } from "../landmarkBuilder";

const { white, granite, stone, stoneLight, dark } = landmarkPalette;
const { rough, fine, plain, pave } = landmarkTiles;

/** Where the mole begins: there, the beach is as high as its deck. */
const startZ = -11;
const bendM = 7;
const [deckY, deckHalfM] = [2.2, 2.6];
const deckColour = 0xa59f92;
/** Colour of what grows on stone that waves wet. */
const weed = 0x565b4c;
const weedY = 0.5;
/** Metres by which each side of the mole moves out with each metre down. */
const batter = 3.9 / 6.2;
const headBatter = 2.5 / 6.2;
const headM = 5;
/** Middle line of the sea wall: its distance from the mole's middle, and its radius around the mole's head. */
const [wallAside, wallRadius] = [2.25, 4.6];
const wallHalfM = 0.35;
const wallTop = 3.3;
/** Distance from the head's middle at which the straight wall meets the round one. */
const joinM = Math.sqrt(wallRadius ** 2 - wallAside ** 2);

interface Mark {
  x: number;
  z: number;
  dirX: number;
  dirZ: number;
}

/** A point `lateral` metres to the side of the way out to sea, positive towards the open water. */
const aside = ({ x, z, dirX, dirZ }: Mark, lateral: number, y = 0): Point => [
  x - dirZ * lateral,
  y,
  z + dirX * lateral,
];

/** A wall out into the sea, with a light at its end. Rocks break the waves on its outer side. */
export function* buildHarbourMole({
  level,
  groundAt,
  placement: { p: { len = 70 } = {} },
}: LandmarkPlan): Steps<Group> {
  const set = landmarkBuilders(6201);
  const { stone: b } = set;
  b.sootH = 0;
  const isHigh = level === "high";
  const end = markAt(1, len);
  const foot = Math.min(-4, groundAt(end.x, end.z) - 0.5);
  const marks = marksUpTo(1 - joinM / (len - startZ), Math.ceil(len / (isHigh ? 4 : 10)), len);
  causeway(b, marks, foot);
  yield;
  head(set, end, foot, isHigh);
  seaWall(b, marks, end);
  yield;
  yield* armour(b, len, end, groundAt, isHigh);
  if (isHigh) {
    for (let k = 3; k < marks.length - 1; k += 2) bollard(b, aside(marks[k], -2));
    stairs(b, groundAt);
    yield;
  }
  return yield* assembleLandmark("hafenmole", set, level);
}

function markAt(share: number, len: number): Mark {
  const [dirX, dirZ] = [2 * bendM * share, len - startZ];
  const length = Math.hypot(dirX, dirZ);
  return { x: bendM * share * share, z: startZ + dirZ * share, dirX: dirX / length, dirZ: dirZ / length };
}

const marksUpTo = (share: number, pieces: number, len: number): Mark[] =>
  Array.from({ length: pieces + 1 }, (_, k) => markAt((share * k) / pieces, len));

function causeway(b: StoneMeshBuilder, marks: readonly Mark[], foot: number): void {
  const edge = (y: number) => deckHalfM + batter * (deckY - y);
  for (let k = 1; k < marks.length; k++) {
    const [from, to] = [marks[k - 1], marks[k]];
    const inside: Point = [from.x, foot, from.z];
    const strip = (lateralA: number, yA: number, lateralB: number, yB: number, colour: number, cell = rough) =>
      b.poly(
        [aside(from, lateralA, yA), aside(to, lateralA, yA), aside(to, lateralB, yB), aside(from, lateralB, yB)],
        colour,
        cell,
        { inside, vary: 0.02 },
      );
    strip(-deckHalfM, deckY, deckHalfM, deckY, deckColour, pave);
    for (const side of [-1, 1]) {
      strip(side * deckHalfM, deckY, side * edge(weedY), weedY, granite);
      strip(side * edge(weedY), weedY, side * edge(foot), foot, weed);
    }
    b.beam(aside(from, -2.42, deckY + 0.03), aside(to, -2.42, deckY + 0.03), 0.44, 0.22, stoneLight, fine, true);
  }
}

/** The round end of the mole, with its light. */
function head({ stone: b, glow }: LandmarkBuilderSet, { x, z, dirX, dirZ }: Mark, foot: number, isHigh: boolean): void {
  const sides = isHigh ? 18 : 12;
  const radius = (y: number) => headM + headBatter * (deckY - y);
  // The head's surface is a little higher than the deck that ends in it.
  const top = deckY + 0.04;
  b.prism(x, z, foot, weedY, radius(foot), radius(weedY), sides, weed, rough, { top: null });
  b.prism(x, z, weedY, top, radius(weedY), headM, sides, granite, rough, { top: pave, topColor: deckColour });
  const round = (builder: StoneMeshBuilder, from: number, to: number, r0: number, r1: number, colour: number) =>
    builder.prism(x, z, from, to, r0, r1, isHigh ? 14 : 8, colour, plain, { round: true, vary: 0, base: from > 3 });
  b.prism(x, z, top, top + 0.35, 1.25, 1.2, isHigh ? 14 : 8, stoneLight, fine);
  round(b, top, 6.6, 0.85, 0.7, white);
  round(b, 6.6, 8.4, 0.7, 0.62, 0x2f7d4f);
  round(b, 8.4, 8.5, 0.82, 0.82, dark);
  round(glow, 8.5, 9.2, 0.42, 0.42, harbourLights.green);
  round(b, 9.2, 9.8, 0.6, 0.1, 0x2f7d4f);
  if (!isHigh) return;
  b.frame(x, 0, z, Math.atan2(dirZ, dirX));
  b.box(-0.92, top + 0.35, -0.36, -0.6, 4.5, 0.36, 0x2f7d4f, plain);
  b.frame();
}

/** A wall along the mole's outer edge and around its head, so that people who walk there stay dry. */
function seaWall(b: StoneMeshBuilder, marks: readonly Mark[], end: Mark): void {
  const line = marks.slice(0, -1).map((mark) => aside(mark, wallAside));
  const around = Math.atan2(wallAside, -joinM);
  const pieces = 12;
  for (let k = 0; k <= pieces; k++) {
    const rad = around - (k / pieces) * (around + 0.9);
    const [ahead, lateral] = [wallRadius * Math.cos(rad), wallRadius * Math.sin(rad)];
    const [x, , z] = aside(end, lateral);
    line.push([x + end.dirX * ahead, 0, z + end.dirZ * ahead]);
  }
  const corner = (i: number, out: number, y: number): Point => {
    const [[ax, , az], [bx, , bz]] = [line[Math.max(0, i - 1)], line[Math.min(line.length - 1, i + 1)]];
    const length = Math.hypot(bx - ax, bz - az);
    return [line[i][0] - (out * (bz - az)) / length, y, line[i][2] + (out * (bx - ax)) / length];
  };
  const piece = (i: number, half: number, low: number, high: number, colour: number, cell: StoneCellSpec) => {
    const points = [low, high].flatMap((y) => [
      corner(i - 1, half, y),
      corner(i, half, y),
      corner(i, -half, y),
      corner(i - 1, -half, y),
    ]);
    const ends = [...(i === 1 ? [[0, 3, 7, 4]] : []), ...(i === line.length - 1 ? [[1, 2, 6, 5]] : [])];
    b.hull(points, [[0, 1, 5, 4], [2, 3, 7, 6], [4, 5, 6, 7], ...ends], colour, cell, { vary: 0.02 });
  };
  for (let i = 1; i < line.length; i++) {
    piece(i, wallHalfM, deckY - 0.1, wallTop - 0.16, stone, rough);
    piece(i, wallHalfM + 0.07, wallTop - 0.16, wallTop, stoneLight, fine);
  }
}

/** A place on the mole's outer face, and the direction away from the mole. */
interface Station {
  x: number;
  z: number;
  outX: number;
  outZ: number;
}

/** Length of a block in metres. Blocks lie about as far apart as they are long. */
const blockM = 2;
const rows = [
  { out: 0.3, y: 1.25 },
  { out: 1.5, y: 0.75 },
  { out: 2.8, y: 0.1 },
  { out: 4.2, y: -0.55 },
] as const;
/** Angles around the head between which blocks lie: from beside the mole to where ships pass. */
const [headFromRad, headToRad] = [1.45, -0.9];

/**
 * Finds places for blocks along the outer side and around the head, where the mole's face is a little above the water.
 */
function armourLine(len: number, end: Mark): Station[] {
  const stations: Station[] = [];
  const pieces = Math.round((len - startZ) / (0.8 * blockM));
  for (const mark of marksUpTo(1, pieces, len)) {
    // The head is wider than the mole.
    const face = lerp(deckHalfM + 0.9, headM + 0.5, smoothStep(9, 1, Math.hypot(end.x - mark.x, end.z - mark.z)));
    const [x, , z] = aside(mark, face);
    stations.push({ x, z, outX: -mark.dirZ, outZ: mark.dirX });
  }
  for (let rad = headFromRad; rad > headToRad; rad -= 0.22) {
    const [outX, , outZ] = aside({ ...end, x: 0, z: 0 }, Math.sin(rad));
    const out = { outX: outX + end.dirX * Math.cos(rad), outZ: outZ + end.dirZ * Math.cos(rad) };
    stations.push({ x: end.x + (headM + 0.5) * out.outX, z: end.z + (headM + 0.5) * out.outZ, ...out });
  }
  return stations;
}

/** Dry stone is pale. Where waves reach, weed makes it dark. */
const dry = [0x9a958b, 0x8a867e, 0xa39c8e].map(linearColour);
const wet = linearColour(0x3c4034);

/** Blocks tipped into a slope against the outer side and around the head, which breaks the waves. */
function* armour(b: StoneMeshBuilder, len: number, end: Mark, groundAt: HeightAt, isHigh: boolean): Steps {
  const random = seededRandom(6210);
  for (const [k, { x, z, outX, outZ }] of armourLine(len, end).entries()) {
    for (const [row, { out, y }] of rows.entries()) {
      const [along, away] = [0.8 * blockM * ((row % 2) / 2 + 0.4 * random() - 0.2), out + 0.7 * random() - 0.35];
      const [atX, atZ] = [x + away * outX + along * outZ, z + away * outZ - along * outX];
      const [sizeM, up] = [blockM * (0.8 + 0.5 * random()), 0.4 * random() - 0.2];
      const ground = groundAt(atX, atZ);
      if (ground > 1.4) continue;
      const weedTo = 0.55 + 0.5 * random();
      const own = dry[Math.floor(dry.length * random())];
      const colourAt = (height: number) =>
        hexColour(mixColours(wet, own, smoothStep(weedTo - 0.7, weedTo + 0.2, height)));
      quarryBlock(b, [atX, Math.max(y + up, ground + 0.1), atZ], sizeM, colourAt, 6300 + 4 * k + row, isHigh);
    }
    if (k % 6 === 5) yield;
  }
}

function bollard(b: StoneMeshBuilder, [x, , z]: Point): void {
  b.prism(x, z, deckY, deckY + 0.5, 0.2, 0.16, 8, dark, plain, { round: true });
  b.prism(x, z, deckY + 0.5, deckY + 0.6, 0.25, 0.25, 8, dark, plain, { base: true });
}

const treadM = 0.32;
const stairHalfM = 0.9;

/** Stairs from the road down the slope to the deck. Each step lies just above the sand. */
function stairs(b: StoneMeshBuilder, groundAt: HeightAt): void {
  const highest = (z: number) => Math.max(...[-stairHalfM, 0, stairHalfM].map((x) => groundAt(x, z)));
  let near = startZ + 2;
  while (highest(near) > deckY && near < 0) near += treadM;
  while (highest(near - 0.1) <= deckY && near > startZ) near -= 0.1;
  for (let k = 0; k < 44; k++, near -= treadM) {
    const ground = highest(near - treadM);
    if (ground - highest(near) < 0.03) continue;
    b.box(
      -stairHalfM,
      Math.min(groundAt(-stairHalfM, near), groundAt(stairHalfM, near)) - 0.8,
      near - treadM - 0.1,
      stairHalfM,
      ground + 0.04,
      near,
      stoneLight,
      fine,
      { vary: 0.05, skip: ["-y", "-z"] },
    );
  }
}
