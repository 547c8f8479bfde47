import type { Point } from "../../mesh/polygons";
import type { VillageHouse } from "../../records";
import { type Frame, inFrame } from "./facets";
import { floorsOf } from "./houseOpenings";
import type { HouseParts } from "./houseParts";
import { baseM, cleanM, type Coat, stain } from "./houseWalls";

const quarter = Math.PI / 2;
const parapetM = 0.4;
const thickM = 0.34;
/** Metres by which edges are rounded: rain has washed them. */
const roundM = 0.13;
const terraceM = 3.55;
const beam = { thickM: 0.17, outM: 0.4, everyM: 1.15, colour: 0x6b4a32 };
const earth = 0xb99a78;

/**
 * Distance from the middle of a clay house to the front of its top floor. Before an upper floor, there is a terrace on
 * the lower one.
 */
export const adobeUpperZ = ({ d, h }: VillageHouse): number => (floorsOf(h) > 1 ? 0.14 * d : d / 2);

/**
 * Height of a clay house's front roof, measured from the eaves that a house of its height would have; negative, as flat
 * roofs lie lower.
 */
export const adobeRoofM = (house: VillageHouse): number =>
  (adobeUpperZ(house) < house.d / 2 ? terraceM : house.h + 0.2) - parapetM - (house.h + 0.2);

/** Adds thick walls of clay around flat roofs, whose beams look out of the walls. */
export function addAdobe(
  parts: HouseParts,
  frame: Frame,
  house: VillageHouse,
  { above: { colour }, tone }: Coat,
  hasChimney: boolean,
): void {
  const { w, d, h } = house;
  const top = h + 0.2;
  const upperZ = adobeUpperZ(house);
  addBlock(parts, frame, w, -d / 2, upperZ, 0.2, top, colour, tone);
  if (upperZ < d / 2) addBlock(parts, frame, w, upperZ, d / 2, 0.2, terraceM, colour, tone);
  if (hasChimney) addHearth(parts, inFrame(frame, 0.3 * w, top, -0.3 * d), colour, tone);
}

function addBlock(
  { walls, trim }: HouseParts,
  frame: Frame,
  w: number,
  back: number,
  front: number,
  foot: number,
  top: number,
  colour: number,
  tone: number,
): void {
  const middle = inFrame(frame, 0, 0, (back + front) / 2);
  const deep = front - back;
  const edge = top - roundM;
  const levels = [
    [foot, stain(foot)],
    [baseM, stain(baseM)],
    [cleanM, 1],
    [edge, 1],
  ] as const;
  for (let side = 0; side < 4; side++) {
    const wall = inFrame(middle, 0, 0, 0, side * quarter);
    const [x, z] = side & 1 ? [deep / 2, w / 2] : [w / 2, deep / 2];
    for (let i = 1; i < levels.length; i++) {
      const [[low, dark], [high, light]] = [levels[i - 1], levels[i]];
      walls.add(
        wall,
        [
          [-x, low, z],
          [x, low, z],
          [x, high, z],
          [-x, high, z],
        ],
        colour,
        [dark * tone, dark * tone, light * tone, light * tone],
      );
    }
    const ring = (inM: number, y: number): [Point, Point] => [
      [inM - x, y, z - inM],
      [x - inM, y, z - inM],
    ];
    const [[a, b], [c, e], [f, g], [k, l]] = [
      ring(0, edge),
      ring(roundM, top),
      ring(thickM, top),
      ring(thickM, top - parapetM),
    ];
    const [out, up] = [
      [0, 0, 1],
      [0, 1, 0],
    ] as const;
    walls.add(wall, [a, b, e, c], colour, 1.04 * tone, { normals: [out, out, up, up] });
    walls.add(wall, [c, e, g, f], colour, 1.04 * tone);
    walls.add(wall, [f, g, l, k], colour, 0.8 * tone);
  }
  const [x, z] = [w / 2 - thickM, deep / 2 - thickM];
  walls.add(
    middle,
    [
      [-x, top - parapetM, z],
      [x, top - parapetM, z],
      [x, top - parapetM, -z],
      [-x, top - parapetM, -z],
    ],
    earth,
    0.9,
  );
  const beams = Math.round((w - 0.8) / beam.everyM);
  const out = inFrame(middle, 0, top - parapetM - 0.22, deep / 2 + beam.outM / 2);
  for (let k = 0; k <= beams; k++)
    trim.box(inFrame(out, (w - 0.8) * (k / beams - 0.5), 0, 0), beam.thickM, beam.thickM, beam.outM, beam.colour, [
      "-z",
    ]);
  // Spouts, so that rain leaves the roof far from the wall.
  for (const side of [-1, 1])
    trim.box(inFrame(middle, side * (w / 2 + 0.25), top - parapetM + 0.05, 0.1 * deep), 0.5, 0.13, 0.18, beam.colour);
}

function addHearth({ walls }: HouseParts, at: Frame, colour: number, tone: number): void {
  walls.box(inFrame(at, 0, 0.15, 0), 0.75, 1.3, 0.75, colour, ["-y"]);
  walls.box(inFrame(at, 0, 0.95, 0), 0.5, 0.4, 0.5, colour, ["-y"]);
  walls.add(
    inFrame(at, 0, 1.16, 0),
    [
      [-0.15, 0, 0.15],
      [0.15, 0, 0.15],
      [0.15, 0, -0.15],
      [-0.15, 0, -0.15],
    ],
    0x2a2420,
    tone,
  );
}
