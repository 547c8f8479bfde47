import type { Appearance } from "../../scenery/people/unlikeOthers";
import type { HeightAt } from "../../landscape/buildSite";
import { isClearOf } from "../../landscape/groundUse";
import type { Circle, CityBlock, CitySite, Side, WorldLayout, WorldSection } from "../../records";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import type { InstancePlacement } from "../placements";
import type { TramStretch } from "../sites/tramLines";
import type { Pit } from "../sites/treePits";
import type { CityDetailChunks } from "./cityDetailChunks";
import type { SightWedge } from "./sightWedges";
import type { TakenGround } from "./takenGround";

/** Paving where no house stands, between two route distances. */
export interface PavedGround {
  side: Side;
  from: number;
  to: number;
  corners: readonly Spot[];
  /** Altitude of the paving at one of its spots. */
  topAt: (spot: Spot) => number;
}

/**
 * Open earth around a tree. `floorAt` returns the altitude of the paving at a spot, `along` metres further along the
 * route.
 */
export interface TreePit extends Pit {
  floorAt: (spot: Spot, along: number) => number;
}

/** Receives all that a section's street life consists of. */
export interface StreetLifeOut {
  /** Mesh of the pavements. */
  walk: ColorMeshBuilder;
  chunks: CityDetailChunks;
  trees: InstancePlacement[];
  lamps: InstancePlacement[];
  oldLamps: InstancePlacement[];
}

export interface StreetLifeContext {
  w: WorldLayout;
  sec: WorldSection;
  heightAt: HeightAt;
  rnd: () => number;
  /** Views that no tree may hide. */
  keile: readonly SightWedge[];
  out: StreetLifeOut;
  blocks: readonly CityBlock[];
  /** Sights that keep ground clear. */
  sites: readonly CitySite[];
  villages: readonly Circle[];
  reserve: readonly Circle[];
  /** Ground taken by arches over the road, and by what was placed so far. */
  taken: TakenGround;
  /** Ground taken by the roadways of side streets. */
  roadways: TakenGround;
  /** Circles in which leaves would reach into an arch or a flag. */
  leafless: Circle[];
  /**
   * Places and clothes of all people so far, including those left out at low graphics quality: nobody dresses like
   * somebody near.
   */
  dressed: Appearance[];
  trams: readonly TramStretch[];
  paved: PavedGround[];
  pits: TreePit[];
  flagYaw: number;
  /** Whether it is time to pause. */
  late: () => boolean;
  /**
   * Like `out`, but for people who are left out at low graphics quality. They still use random numbers and take ground,
   * so that the street around them is the same at any quality.
   */
  busy: StreetLifeOut;
}

/** A place of the road with the road's direction (`dx`, `dz`), and the way out to one side (`rx`, `rz`). */
export interface SideFrame {
  x: number;
  z: number;
  alt: number;
  dx: number;
  dz: number;
  rx: number;
  rz: number;
}
export interface Spot {
  x: number;
  z: number;
}

export const kerbM = 5.7;
/** Height of the pavement above the road. */
export const pavementM = 0.12;
const besideBlockM = 0.3;
/** Distance kept before and behind a house: some have steps or goods there. */
const beforeBlockM = 1.6;

export function sideFrame({ route }: Pick<WorldLayout, "route">, d: number, side: Side): SideFrame {
  const { x, z, alt, dirX, dirZ } = route.pointAt(route.wrap(d));
  return { x, z, alt, dx: dirX, dz: dirZ, rx: -dirZ * side, rz: dirX * side };
}

/** The spot `out` metres from the road's middle, and `along` metres along the road. */
export const spotAt = ({ x, z, dx, dz, rx, rz }: SideFrame, out: number, along = 0): Spot => ({
  x: x + rx * out + dx * along,
  z: z + rz * out + dz * along,
});

export const routeYaw = ({ dx, dz }: Pick<SideFrame, "dx" | "dz">): number => Math.atan2(dz, dx);

/** Yaw that turns a prop's -z towards the road. */
export const sideYaw = (frame: SideFrame, side: Side): number => routeYaw(frame) + (side < 0 ? Math.PI : 0);

/** Yaw with which people, and others that look along their own z, face a direction. */
export const facing = (fx: number, fz: number): number => Math.atan2(fx, fz);

/** Whether something of this radius may stand there. */
export function streetSpotFree(
  { w, sites, villages, reserve, blocks, taken, roadways }: StreetLifeContext,
  spot: Spot,
  radius: number,
  ignored?: CitySite,
): boolean {
  const { x, z } = spot;
  return (
    w.grid.dRoadAt(x, z) >= kerbM + radius + 0.2 &&
    w.field.riverClear(x, z) >= radius + 3 &&
    w.field.waterAt(x, z) === undefined &&
    isClearOf(ignored ? sites.filter((site) => site !== ignored) : sites, spot, radius + 2) &&
    isClearOf(villages, spot, 0) &&
    isClearOf(reserve, spot, radius) &&
    blocks.every((block) => !isInBlock(block, x, z, radius + besideBlockM, radius + beforeBlockM)) &&
    taken.hasRoom(spot, radius) &&
    roadways.hasRoom(spot, radius)
  );
}

/** Whether a place lies in a house, at most `besideM` beside it, or at most `beforeM` before or behind it. */
export function isInBlock(
  { x: bx, z: bz, ax, az, w, d }: CityBlock,
  x: number,
  z: number,
  besideM: number,
  beforeM: number,
): boolean {
  const [dx, dz] = [x - bx, z - bz];
  return (
    Math.abs(dx) < 60 &&
    Math.abs(dz) < 60 &&
    Math.abs(dx * ax + dz * az) < w / 2 + besideM &&
    Math.abs(dz * ax - dx * az) < d / 2 + beforeM
  );
}

/** Whether a place keeps its distance from the lamps and trees that were placed so far. */
export function clearOfLampsAndTrees(
  { out }: StreetLifeContext,
  { x, z }: Spot,
  distance: number,
  lamps = true,
  trees = true,
): boolean {
  const isFar = (other: Spot) => Math.hypot(other.x - x, other.z - z) >= distance;
  return (!lamps || (out.lamps.every(isFar) && out.oldLamps.every(isFar))) && (!trees || out.trees.every(isFar));
}
