import type { Point } from "../../mesh/polygons";
import type { VillageHouse } from "../../records";
import { type Facets, type Frame, inFrame } from "./facets";
import { houseColours as colours } from "./houseColours";

const overhangM = 0.5;
const eaveDropM = 0.25;
const roofThickM = 0.18;
const snowM = 0.22;
const aboveRidgeM = 0.5;
const halfTurn = Math.PI;

interface Sheets { walls: Facets; roofs: Facets; trim: Facets }

/** What a roof is covered with. Brighter than 1 where the sun has bleached it. */
export interface Cover { colour: number; brightness: number }

export interface RoofShape {
  /** From the eaves to the ridge. */
  highM: number;
  /** Up to which share of that its gables reach. What is missing leans back as a small slope of its own. */
  gable: number;
}

export const steepness = (w: number, roofM: number): number => (roofM + eaveDropM) / (w / 2 + overhangM);

/** How high the wall of a gable may be. */
export function gableTopM({ w, h }: VillageHouse, { highM, gable }: RoofShape): number {
  const slope = steepness(w, highM);
  return gable === 1 ? Infinity : h + 0.2 + highM - slope * ((1 - gable) * (w / 2 + overhangM) - overhangM) - roofThickM;
}

/** Two slopes with boards at their ends, and a gutter along each eave. */
export function addRoof({ roofs, trim }: Sheets, frame: Frame, { w, h, d }: VillageHouse, { highM, gable }: RoofShape, { colour, brightness }: Cover, board: number): void {
  const top = h + 0.2;
  const eave = w / 2 + overhangM;
  const [low, ridge, z] = [top - eaveDropM, top + highM, d / 2 + overhangM];
  const hipM = (1 - gable) * eave;
  const cut = ridge - hipM * steepness(w, highM);
  const slope: Point[] = [[eave, low, z], [eave, low, -z], ...hipM > 0 ? [[hipM, cut, -z] as const] : [], [0, ridge, hipM - z], [0, ridge, z - hipM], ...hipM > 0 ? [[hipM, cut, z] as const] : []];
  const below = (points: readonly Point[]) => points.map(([x, y, depth]): Point => [x, y - roofThickM, depth]).reverse();
  for (const turn of [0, halfTurn]) {
    const half = inFrame(frame, 0, 0, 0, turn);
    roofs.add(half, slope, colour, brightness);
    roofs.add(half, below(slope), board, 0.6);
    if (hipM > 0) {
      const hip: Point[] = [[-hipM, cut, z], [hipM, cut, z], [0, ridge, z - hipM]];
      roofs.add(half, hip, colour, 0.95 * brightness);
      roofs.add(half, below(hip), board, 0.6);
      trim.add(half, [[-hipM, cut - roofThickM, z], [hipM, cut - roofThickM, z], [hipM, cut, z], [-hipM, cut, z]], board, 0.7);
    }
    trim.add(half, [[eave, low - roofThickM, z], [eave, low - roofThickM, -z], [eave, low, -z], [eave, low, z]], board, 0.5);
    trim.box(inFrame(half, eave + 0.05, low - 0.06, 0), 0.11, 0.11, 2 * z, colours.gutter, ["-x"]);
    trim.box(inFrame(half, w / 2 + 0.1, low / 2, d / 2 - 0.2), 0.09, low, 0.09, colours.gutter, ["-x", "-y", "+y"]);
    for (const end of [1, -1]) {
      const verge: Point[] = [[eave, low - roofThickM, end * z], [eave, low, end * z], [hipM, cut, end * z], [hipM, cut - roofThickM, end * z]];
      trim.add(half, end > 0 ? verge : verge.reverse(), board, 0.85);
    }
  }
}

/** It has to look over the ridge, for the smoke's sake. */
export function addChimney({ walls, trim }: Sheets, frame: Frame, { w, h, d }: VillageHouse, roofM: number): void {
  const [from, to] = [h + 0.6 * roofM, h + 0.2 + roofM + aboveRidgeM];
  const chimney = inFrame(frame, 0.22 * w, 0, 0.25 * d);
  walls.box(inFrame(chimney, 0, (from + to) / 2, 0), 0.6, to - from, 0.6, colours.chimney, ["-y"]);
  trim.box(inFrame(chimney, 0, to + 0.05, 0), 0.76, 0.12, 0.76, colours.chimneyCap);
}

const dormer = { halfM: 0.8, highM: 1.25, gableM: 0.65 };
const eaveM = 0.2;

/** A small gable that looks out of the slope towards the frame's front. Returns where its window is. */
export function addDormer({ walls, roofs, trim }: Sheets, frame: Frame, { w, h }: VillageHouse, roofM: number, wall: number, roof: Cover, board: number): Frame {
  const { halfM: x, highM, gableM } = dormer;
  const slope = steepness(w, roofM);
  const z = 0.31 * w;
  const foot = h + 0.2 + roofM - slope * z;
  const at = inFrame(frame, 0, foot, z);
  const top = highM + gableM;
  walls.add(at, [[-x, -0.1, 0], [x, -0.1, 0], [x, highM, 0], [0, top, 0], [-x, highM, 0]], wall, [1, 1, 0.75, 0.7, 0.75]);
  walls.add(at, [[x, 0, 0], [x, highM, -highM / slope], [x, highM, 0]], wall, 0.85);
  walls.add(at, [[-x, 0, 0], [-x, highM, 0], [-x, highM, -highM / slope]], wall, 0.85);
  addSmallRoof({ roofs, trim }, at, dormer, slope, roof, board);
  return inFrame(at, 0, 0.68, 0.01);
}

/** Two slopes that run back into those of the house. Its frame stands where the house's roof would be. */
export function addSmallRoof({ roofs, trim }: Pick<Sheets, "roofs" | "trim">, at: Frame, { halfM: x, highM, gableM }: typeof dormer, slope: number, roof: Cover, board: number): void {
  const top = highM + gableM;
  const low = highM - gableM * eaveM / x;
  for (const side of [1, -1]) {
    const edge = side * (x + eaveM);
    const cover: Point[] = [[0, top, eaveM], [edge, low, eaveM], [edge, low, -low / slope], [0, top, -top / slope]];
    const verge: Point[] = [[0, top - 0.13, eaveM], [edge, low - 0.13, eaveM], [edge, low, eaveM], [0, top, eaveM]];
    roofs.add(at, side > 0 ? cover : cover.reverse(), roof.colour, roof.brightness);
    trim.add(at, side > 0 ? verge : verge.reverse(), board, 0.85);
  }
}

/** A thick layer that ends shortly before the eaves. */
export function addSnow(trim: Facets, frame: Frame, { w, h, d }: VillageHouse, roofM: number, colour: number): void {
  const [eave, z] = [w / 2 + overhangM - 0.12, d / 2 + overhangM - 0.08];
  const [low, ridge] = [h + 0.2 - eaveDropM + 0.1, h + 0.2 + roofM];
  for (const turn of [0, halfTurn]) {
    const half = inFrame(frame, 0, 0, 0, turn);
    trim.add(half, [[eave, low + snowM, z], [eave, low + snowM, -z], [0, ridge + snowM, -z], [0, ridge + snowM, z]], colour);
    trim.add(half, [[eave, low - 0.1, z], [eave, low - 0.1, -z], [eave, low + snowM, -z], [eave, low + snowM, z]], colour, 0.85);
    for (const end of [1, -1]) {
      const edge: Point[] = [[eave, low - 0.05, end * z], [eave, low + snowM, end * z], [0, ridge + snowM, end * z], [0, ridge - 0.05, end * z]];
      trim.add(half, end > 0 ? edge : edge.reverse(), colour, 0.85);
    }
  }
}
