import type { Point } from "../../../mesh/polygons";
import { type FacetMeshBuilder, outwardFace } from "../../mesh/facetMeshBuilder";
import { type BankStair, treadM } from "./bankPlan";
import { bankPoint, type BankSample, bankSampleAt } from "./bankSamples";

const paving = [0x958d7e, 0x8a8274] as const;
const edging = 0xaaa396;
const quay = 0x6f6a63;
const towpathColour = 0x9b9385;
const revetment = 0x5e584f;
const otherTread = 0xa39c8f;
const bedM = 1.5;

export interface BankShape {
  walkM: number;
  towpathM: number;
  /** Heights of towpath and water. */
  towpath: number;
  water: number;
}

/** A strip along the bank. They follow each other from the land to the water. */
interface Strip {
  colour: number | ((s: number) => number);
  isGround: boolean;
  /** Offset and height at both of its edges. */
  from: (sample: BankSample) => readonly [offsetM: number, height: number];
  to: (sample: BankSample) => readonly [offsetM: number, height: number];
}

function strips({ walkM, towpathM, towpath, water }: BankShape): Strip[] {
  const foot = water - bedM;
  const outerM = towpathM + 1.5 * (towpath - foot);
  const edges: [colour: Strip["colour"], isGround: boolean, from: Strip["from"], to: Strip["to"]][] = [
    [edging, false, ({ y }) => [-walkM, y - 1.2], ({ y }) => [-walkM, y]],
    [(s) => paving[Math.floor(s / 4) % 2], true, ({ y }) => [-walkM, y], ({ y }) => [-0.35, y]],
    // The step up to the coping leans back a little: upright, it would be taken for a wall that looks towards the
    // water.
    [edging, false, ({ y }) => [-0.37, y], ({ y }) => [-0.35, y + 0.05]],
    [edging, false, ({ y }) => [-0.35, y + 0.05], ({ y }) => [0.15, y + 0.05]],
    [edging, false, ({ y }) => [0.15, y + 0.05], ({ y }) => [0.15, y - 0.3]],
    [quay, false, ({ y }) => [0, y - 0.3], () => [0.25, towpath]],
    [towpathColour, true, () => [0.25, towpath], () => [towpathM, towpath]],
    [edging, true, () => [towpathM, towpath], () => [towpathM + 0.35, towpath - 0.2]],
    [revetment, true, () => [towpathM + 0.35, towpath - 0.2], () => [outerM, foot]],
  ];
  return edges.map(([colour, isGround, from, to]) => ({ colour, isGround, from, to }));
}

/** Upper walk, quay, towpath and the slope of stones below them, closed at both ends. */
export function addBank(
  ground: FacetMeshBuilder,
  walls: FacetMeshBuilder,
  samples: readonly BankSample[],
  shape: BankShape,
): void {
  const across = strips(shape);
  for (let k = 1; k < samples.length; k++) {
    const [a, b] = [samples[k - 1], samples[k]];
    // Deep below the walk: all faces look away from there.
    const inside = bankPoint(a, -shape.walkM / 2, shape.water - 40);
    for (const { colour, isGround, from, to } of across) {
      const corners: Point[] = [
        bankPoint(a, ...from(a)),
        bankPoint(b, ...from(b)),
        bankPoint(b, ...to(b)),
        bankPoint(a, ...to(a)),
      ];
      outwardFace(isGround ? ground : walls, corners, typeof colour === "number" ? colour : colour(a.s), inside);
    }
  }
  addEnds(walls, samples, shape);
}

function addEnds(
  walls: FacetMeshBuilder,
  samples: readonly BankSample[],
  { walkM, towpathM, towpath, water }: BankShape,
): void {
  const foot = water - bedM;
  const middle = samples[samples.length >> 1];
  for (const end of [samples[0], samples.at(-1)!]) {
    const inside = bankPoint(middle, 0, towpath);
    outwardFace(
      walls,
      [
        bankPoint(end, -walkM, foot),
        bankPoint(end, 0.1, foot),
        bankPoint(end, 0.1, end.y),
        bankPoint(end, -walkM, end.y),
      ],
      quay,
      inside,
    );
    outwardFace(
      walls,
      [
        bankPoint(end, 0.1, foot),
        bankPoint(end, towpathM + 1.5 * (towpath - foot), foot),
        bankPoint(end, towpathM, towpath),
        bankPoint(end, 0.1, towpath),
      ],
      revetment,
      inside,
    );
  }
}

/** Adds stairs down along the quay, between it and a wall of their own. */
export function addBankStair(
  walls: FacetMeshBuilder,
  rails: FacetMeshBuilder | undefined,
  samples: readonly BankSample[],
  { s, steps, dropM }: BankStair,
  towpath: number,
): void {
  const endS = s + steps * treadM;
  const top = towpath + dropM;
  const block = (
    fromS: number,
    toS: number,
    [near, far]: readonly [number, number],
    [from, to]: readonly [number, number],
    colour: number,
  ) => {
    const [a, b] = [bankSampleAt(samples, fromS), bankSampleAt(samples, toS)];
    const corner = (sample: BankSample, offsetM: number, height: number) => bankPoint(sample, offsetM, height);
    const points = [[a, from] as const, [b, to] as const].flatMap(([sample, height]) => [
      corner(sample, near, towpath),
      corner(sample, far, towpath),
      corner(sample, far, height),
      corner(sample, near, height),
    ]);
    walls.hull(
      points,
      [
        [0, 1, 2, 3],
        [4, 5, 6, 7],
        [1, 2, 6, 5],
        [2, 3, 7, 6],
        [0, 3, 7, 4],
      ],
      colour,
    );
  };
  for (let k = 0; k < steps; k++) {
    const y = top - ((k + 1) * dropM) / steps + 0.02;
    if (y > towpath) block(s + k * treadM, s + (k + 1) * treadM, [0.25, 2.65], [y, y], k % 2 ? otherTread : edging);
  }
  block(s - 0.3, endS, [2.65, 2.95], [top + 0.15, towpath + 1.05], quay);
  const [above, below] = [bankSampleAt(samples, s), bankSampleAt(samples, endS)];
  rails?.balken(bankPoint(above, 2.8, top + 1.1), bankPoint(below, 2.8, towpath + 1.9), 0.06, 0.06, 0x2f3437);
}
