import { lerp } from "../../../../core/easing";
import { hash3 } from "../../../../core/random";
import type { Point } from "../../../mesh/polygons";
import { type FacetMeshBuilder, outwardFace } from "../../mesh/facetMeshBuilder";
import { bankPoint, type BankSample, bankSampleAt } from "./bankSamples";

const stones = [0x9a9284, 0x8c8578, 0xa39b8c] as const;
const coping = 0xb5aea0;
/** Sizes of a stone, and of the joint around it, which shows the wall behind. */
const [stoneM, courseM, jointM] = [1.05, 0.38, 0.025];
/** How far stones and coping stand out, then the coping's height and depth. */
const [proudM, copingOutM, copingHighM, copingDeepM] = [0.03, 0.09, 0.2, 0.4];
/**
 * Rows of stones on the wall at the promenade's end, and on the one beside the land, counted from the top. Nobody sees
 * the wall further down.
 */
const endCourses = 9;
const landCourses = 3;
/** Metres from the promenade's end along which the walk's side to the land shows above the lawn. */
const landM = 34;

/** Finds a place on a wall: `alongM` along it, `outM` out from it, at the altitude `y`. */
type OnWall = (alongM: number, outM: number, y: number) => Point;

interface Wall {
  at: OnWall;
  lengthM: number;
  courses: number;
  topAt: (alongM: number) => number;
}

/** Adds masonry where a promenade begins in the open. Returns the line on which its railing stands. */
export function addBankHead(walls: FacetMeshBuilder, samples: readonly BankSample[], walkM: number): Point[] {
  const [end, next] = samples;
  const length = Math.hypot(end.x - next.x, end.z - next.z);
  const [outX, outZ] = [(end.x - next.x) / length, (end.z - next.z) / length];
  const acrossEnd: OnWall = (alongM, outM, y) => {
    const [x, , z] = bankPoint(end, alongM - walkM, y);
    return [x + outX * outM, y, z + outZ * outM];
  };
  const besideLand: OnWall = (alongM, outM, y) => bankPoint(bankSampleAt(samples, alongM), -walkM - outM, y);
  addMasonry(walls, { at: acrossEnd, lengthM: walkM + 0.1, courses: endCourses, topAt: () => end.y });
  addMasonry(walls, {
    at: besideLand,
    lengthM: Math.min(landM, samples.at(-1)!.s),
    courses: landCourses,
    topAt: (alongM) => bankSampleAt(samples, alongM).y,
  });
  return [acrossEnd(0.2, -0.2, end.y), acrossEnd(walkM - 0.2, -0.2, end.y)];
}

function addMasonry(walls: FacetMeshBuilder, { at, lengthM, courses, topAt }: Wall): void {
  const panel = (
    from: number,
    to: number,
    [near, far]: readonly [number, number],
    [upper, lower]: readonly [number, number],
    colour: number,
  ) => {
    const corners = [
      at(from, far, topAt(from) - upper),
      at(to, far, topAt(to) - upper),
      at(to, near, topAt(to) - lower),
      at(from, near, topAt(from) - lower),
    ];
    outwardFace(walls, corners, colour, at((from + to) / 2, -1, topAt(from) - 1));
  };
  const pieces = Math.ceil(lengthM / 4);
  for (let piece = 0; piece < pieces; piece++) {
    const [from, to] = [piece, piece + 1].map((edge) => lerp(-copingOutM, lengthM, edge / pieces));
    panel(from, to, [-copingDeepM, copingOutM], [-0.04, -0.04], coping);
    panel(from, to, [copingOutM, copingOutM], [-0.04, copingHighM], coping);
  }
  for (let course = 0; course < courses; course++) {
    const upper = copingHighM + course * courseM;
    for (let from = course % 2 ? -stoneM / 2 : 0; from < lengthM; from += stoneM) {
      panel(
        Math.max(0, from) + jointM,
        Math.min(lengthM, from + stoneM) - jointM,
        [proudM, proudM],
        [upper + jointM, upper + courseM - jointM],
        stones[Math.floor(stones.length * hash3(Math.floor(2 * from), course, 31))],
      );
    }
  }
}
