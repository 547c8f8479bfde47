import type { InstancedMesh } from "three";
import { lerp } from "../../../core/easing";
import { clamp, fract } from "../../../core/numbers";
import type { Point } from "../../mesh/polygons";
import type { RoutePoint, WorldLayout } from "../../records";
import type { InstancePlacement } from "../placements";
import type { CityDetailChunk, WalkerSpec } from "../street/cityDetailChunks";
import { CrowdFigure, type CrowdSource } from "./records";
import { walkerAt } from "./walkerAt";

/** Somebody of a piece of street who may be animated. */
export interface MoverEntry {
  f: CrowdFigure;
  /** Missing for people who stand and talk. */
  walker?: WalkerSpec;
  /** Where their still form stands while they are far away. */
  inst: InstancePlacement;
  /** 0 for the mesh of people, 1 for that of people in coats. */
  mesh: 0 | 1;
  /** Number of their instance in that mesh. */
  idx: number;
  /** Whether their still form was hidden when it was last drawn. */
  wasHidden?: boolean;
}

/** Whether somebody belongs to the share of people that is shown. Low graphics leave out some, always the same. */
export const keepShare = (key: number, share: number): boolean =>
  share >= 1 || fract(Math.abs(key * 0.7548776662)) < share;

const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
const place = { d: 0, speed: 0, yaw: 0 };

/** Height of the pavement above the road at a place on somebody's walk, from the places where it is known. */
function floorOf({ d, range, floors }: WalkerSpec, at: number): number {
  const place = clamp((at - d) / range + 0.5, 0, 1) * (floors.length - 1);
  const i = Math.min(floors.length - 2, Math.floor(place));
  return lerp(floors[i], floors[i + 1], place - i);
}

function putWalker(
  { route }: Pick<WorldLayout, "route">,
  f: CrowdFigure,
  walker: WalkerSpec,
  d: number,
  yaw: number,
): void {
  const { lat } = walker;
  const { x, z, dirX, dirZ, alt } = route.pointAt(route.wrap(d), point);
  f.x = x - dirZ * lat;
  f.y = alt + floorOf(walker, d);
  f.z = z + dirX * lat;
  f.dirRad = Math.atan2(dirX, dirZ) + yaw;
}

export function chunkMovers(
  world: Pick<WorldLayout, "route">,
  { walkers, chat }: Pick<CityDetailChunk, "walkers" | "chat">,
  share: number,
): MoverEntry[] {
  const walking = walkers
    .filter(({ phase }) => keepShare(phase, share))
    .map((walker): MoverEntry => {
      const { c, coat, d } = walker;
      const f = new CrowdFigure(c, coat, false);
      putWalker(world, f, walker, d, 0);
      return {
        f,
        walker,
        inst: { x: f.x, y: f.y, z: f.z, yaw: f.dirRad, s: 0.95 + 0.1 * fract(walker.phase), c },
        mesh: coat ? 1 : 0,
        idx: -1,
      };
    });
  const talking = chat
    .filter(({ c, x }) => keepShare(0.37 * c + 0.13 * x, share))
    .map((inst): MoverEntry => {
      const { x, y, z, yaw, c } = inst;
      return {
        f: Object.assign(new CrowdFigure(c, false, (c & 7) === 0), { x, y, z, dirRad: yaw }),
        inst,
        mesh: 0,
        idx: -1,
      };
    });
  return [...walking, ...talking];
}

/** `centre` is the origin of the meshes' instances. */
export function chunkCrowdSource(
  world: Pick<WorldLayout, "route">,
  entries: readonly MoverEntry[],
  meshes: readonly (InstancedMesh | undefined)[],
  centre: Point,
  aktiv: () => boolean,
): CrowdSource {
  return {
    figuren: entries.map(({ f }) => f),
    aktiv,
    bewegen(timeS) {
      for (const { f, walker } of entries) {
        if (!walker) continue;
        walkerAt(walker, timeS, place);
        putWalker(world, f, walker, place.d, place.yaw);
        f.speed = place.speed;
      }
    },
    zeigen(far) {
      for (const entry of entries) {
        const { f, walker, inst, idx } = entry;
        const mesh = meshes[entry.mesh];
        const isHidden = f.slot >= 0 && f.isAnimated;
        if (!mesh || (isHidden === entry.wasHidden && !(far && walker && !isHidden))) continue;
        entry.wasHidden = isHidden;
        stand(mesh, idx, f, isHidden ? 0 : inst.s, centre);
      }
    },
  };
}

/**
 * Writes the matrix of somebody's still form in place, since a new one for each walker in each frame would be garbage.
 */
function stand(
  { instanceMatrix }: InstancedMesh,
  idx: number,
  { numbers }: CrowdFigure,
  s: number,
  centre: Point,
): void {
  const { array } = instanceMatrix;
  const at = 16 * idx;
  const sin = Math.sin(numbers[3]) * s;
  const cos = Math.cos(numbers[3]) * s;
  array.fill(0, at, at + 15);
  array[at] = cos;
  array[at + 2] = -sin;
  array[at + 5] = s;
  array[at + 8] = sin;
  array[at + 10] = cos;
  for (let axis = 0; axis < 3; axis++) array[at + 12 + axis] = numbers[axis] - centre[axis];
  array[at + 15] = 1;
  instanceMatrix.needsUpdate = true;
}
