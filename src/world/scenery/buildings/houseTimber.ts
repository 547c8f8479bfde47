import type { Point } from "../../mesh/polygons";
import type { VillageHouse } from "../../records";
import { type Facets, type Frame, inFrame } from "./facets";
import { floorsOf, type Opening } from "./houseOpenings";
import type { HousePlan } from "./housePlan";
import { gableTopM, type RoofShape } from "./houseRoof";
import { baseM } from "./houseWalls";

const halfTurn = Math.PI;
const beamM = 0.2;
const thinM = 0.15;
/** Distance from a window's edge to the middle of the timber beside it. */
const besideM = 0.19;
/** Distance between two posts. */
const fieldM = 1.1;
const leastBraceM = 0.5;
const proudM = 0.03;
const floorM = 2.85;
/** Height of the lowest beam, which lies on the stones. */
const sillM = 0.65;

/** Adds a flat piece of timber to a wall, between two of its points. The frame's front looks away from the wall. */
function strip(
  trim: Facets,
  wall: Frame,
  [fromX, fromY]: readonly [number, number],
  [toX, toY]: readonly [number, number],
  widthM: number,
  colour: number,
): void {
  const lengthM = Math.hypot(toX - fromX, toY - fromY);
  const [asideX, asideY] = [(((fromY - toY) / lengthM) * widthM) / 2, (((toX - fromX) / lengthM) * widthM) / 2];
  const points: Point[] = [
    [fromX - asideX, fromY - asideY, proudM],
    [toX - asideX, toY - asideY, proudM],
    [toX + asideX, toY + asideY, proudM],
    [fromX + asideX, fromY + asideY, proudM],
  ];
  trim.add(wall, points, colour);
}

/** Adds what a region's carpenters and masons build into a house: beams and corners. */
export function addTimber(
  trim: Facets,
  frame: Frame,
  { house, shape, dress: { beams }, corners, openings }: HousePlan,
): void {
  const { w, d, h } = house;
  const top = h + 0.2;
  for (const turn of [0, halfTurn]) {
    const gable = inFrame(inFrame(frame, 0, 0, 0, turn), 0, 0, d / 2);
    const side = inFrame(inFrame(frame, 0, 0, 0, turn + halfTurn / 2), 0, 0, w / 2);
    if (corners) {
      for (const end of [-1, 1]) {
        strip(trim, gable, [end * (w / 2 - 0.14), 0.2], [end * (w / 2 - 0.14), top], 0.28, corners);
        strip(trim, side, [end * (d / 2 - 0.14), 0.2], [end * (d / 2 - 0.14), top], 0.28, corners);
      }
    }
    if (!beams) continue;
    const first = turn > 0 ? 2 : 0;
    for (const [wall, halfM, facing] of [
      [gable, w / 2, first],
      [side, d / 2, first + 1],
    ] as const)
      addFrame(
        trim,
        wall,
        halfM,
        h,
        openings.filter((opening) => opening.wall === facing),
        beams,
      );
    addGableFrame(trim, gable, house, shape, beams);
  }
}

const ledge = { fromM: 2.72, highM: 0.17, outM: 0.1, shadeM: 0.3 };
const block = { highM: 0.36, longM: 0.5, shortM: 0.3 };

/**
 * Adds what masons build into large plastered walls: a ledge between the floors, with its shade below, and blocks at
 * the corners.
 */
export function addStonework(
  walls: Facets,
  frame: Frame,
  { house: { w, d, h }, corners, stone, coat: { below, tone } }: HousePlan,
): void {
  if (stone === undefined) return;
  for (let side = 0; side < 4; side++) {
    const [halfM, outM] = side & 1 ? [d / 2, w / 2] : [w / 2, d / 2];
    const wall = inFrame(frame, 0, 0, 0, (side * halfTurn) / 2);
    const piece = (
      from: number,
      to: number,
      low: number,
      high: number,
      z: number,
      colour: number,
      light: number | readonly number[],
    ) => {
      walls.add(
        wall,
        [
          [from, low, z],
          [to, low, z],
          [to, high, z],
          [from, high, z],
        ],
        colour,
        light,
      );
    };
    const [low, edge, reach] = [ledge.fromM, outM + ledge.outM, halfM + ledge.outM];
    const top = low + ledge.highM;
    piece(-halfM, halfM, low - ledge.shadeM, low, outM + 0.012, below.colour, [tone, tone, 0.45 * tone, 0.45 * tone]);
    piece(-reach, reach, low, top, edge, stone, 1);
    walls.add(
      wall,
      [
        [-halfM, low, outM],
        [halfM, low, outM],
        [reach, low, edge],
        [-reach, low, edge],
      ],
      stone,
      0.4,
    );
    walls.add(
      wall,
      [
        [-reach, top, edge],
        [reach, top, edge],
        [halfM, top + 0.04, outM],
        [-halfM, top + 0.04, outM],
      ],
      stone,
      1.1,
    );
    if (corners) continue;
    const blocks = Math.floor((h + 0.1 - baseM) / block.highM);
    for (let k = 0; k < blocks; k++) {
      const y = baseM + block.highM * k;
      const lengthM = (k + side) & 1 ? block.longM : block.shortM;
      const light = k === blocks - 1 ? 0.65 : 0.9 + 0.1 * (k % 3);
      for (const end of [-1, 1]) {
        const [from, to] = [end * (halfM + proudM), end * (halfM - lengthM)].toSorted((a, b) => a - b);
        piece(from, to, y + 0.012, y + block.highM - 0.012, outM + proudM, stone, light);
      }
    }
  }
}

/** Adds the timber that carries a wall, floor by floor. */
export function addFrame(
  trim: Facets,
  wall: Frame,
  halfM: number,
  h: number,
  openings: readonly Opening[],
  colour: number,
): void {
  const under = h + 0.2 - beamM / 2;
  const storeys =
    floorsOf(h) > 1
      ? [
          [sillM, floorM],
          [floorM, under],
        ]
      : [[sillM, under]];
  strip(trim, wall, [-halfM, sillM], [halfM, sillM], beamM, colour);
  storeys.forEach(([low, high], floor) => {
    strip(trim, wall, [-halfM, high], [halfM, high], beamM, colour);
    addStorey(
      trim,
      wall,
      halfM,
      low,
      high,
      openings.filter((opening) => opening.floor === floor),
      colour,
    );
  });
}

/**
 * Adds the timber of one floor: posts at both sides of each window and between them, rails under and over all windows,
 * and braces where a field is wide enough.
 */
function addStorey(
  trim: Facets,
  wall: Frame,
  halfM: number,
  low: number,
  high: number,
  openings: readonly Opening[],
  colour: number,
): void {
  const holes = openings
    .map(({ x, width }) => [x - width / 2 - besideM, x + width / 2 + besideM] as const)
    .toSorted(([a], [b]) => a - b);
  const edge = halfM - beamM / 2;
  const posts = new Set([-edge, edge, ...holes.flat().filter((x) => Math.abs(x) < edge - 0.25)]);
  let from = -edge;
  for (const [left, right] of [...holes, [edge, edge] as const]) {
    const gapM = left - from;
    const fields = Math.max(1, Math.round(gapM / fieldM));
    for (let k = 1; k < fields; k++) posts.add(from + (gapM * k) / fields);
    // Braces lean towards the middle of the wall, as its corners carry most.
    const isOuter = from === -edge || left === edge;
    if (gapM / fields > leastBraceM && (isOuter || fields > 1)) {
      const ends = from === -edge ? [from, from + gapM / fields] : [left, left - gapM / fields];
      strip(trim, wall, [ends[0], low], [ends[1], high], thinM, colour);
    }
    from = Math.max(from, right);
  }
  for (const x of posts) strip(trim, wall, [x, low], [x, high], Math.abs(x) === edge ? beamM : thinM, colour);
  const windows = openings.filter(({ isDoor, width }) => !isDoor && width > 0.8);
  if (windows.length === 0) return;
  const under = Math.min(...windows.map(({ y, height }) => y - height / 2)) - besideM;
  const over = Math.max(...windows.map(({ y, height }) => y + height / 2)) + besideM;
  for (const y of [under, over])
    if (y > low + 0.2 && y < high - 0.2) strip(trim, wall, [-edge, y], [edge, y], thinM, colour);
}

/** Adds the timber of a gable, around the window of the loft and up to the ridge. */
function addGableFrame(trim: Facets, gable: Frame, house: VillageHouse, shape: RoofShape, colour: number): void {
  const { w, h } = house;
  const [top, roofM] = [h + 0.2, shape.highM];
  const loft = h + 0.35 * roofM;
  const over = loft + 0.4 + besideM;
  const ridge = Math.min(top + roofM, gableTopM(house, shape)) - 0.2;
  const reach = (y: number) => (w / 2) * (1 - (y - top) / roofM) - 0.1;
  strip(trim, gable, [-reach(over), over], [reach(over), over], thinM, colour);
  strip(trim, gable, [0, over], [0, ridge], thinM, colour);
  for (const end of [-1, 1]) {
    strip(trim, gable, [end * (0.35 + besideM), top], [end * (0.35 + besideM), over], thinM, colour);
    strip(
      trim,
      gable,
      [end * 0.27 * w, top],
      [end * 0.27 * w, Math.min(over, top + 0.46 * roofM - 0.15)],
      thinM,
      colour,
    );
    strip(trim, gable, [end * 0.27 * w, top + 0.05], [end * (0.42 + besideM), over], thinM, colour);
  }
}
