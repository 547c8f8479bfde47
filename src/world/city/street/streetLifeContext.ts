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
  /** Its altitude at one of its places. */
  topAt: (spot: Spot) => number;
}

/** `floorAt` is the altitude of the paving so far along from it. */
export interface TreePit extends Pit {
  floorAt: (spot: Spot, along: number) => number;
}

/** Where a section's street life is written. */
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
  /** Those that keep ground clear. */
  sites: readonly CitySite[];
  villages: readonly Circle[];
  reserve: readonly Circle[];
  /** By arches over the road, and by what was placed so far. */
  taken: TakenGround;
  /** Ground taken by the roadways of side streets. */
  roadways: TakenGround;
  /** Where leaves would reach into an arch or a flag. */
  leafless: Circle[];
  /** Who is there so far, also whom plain machines leave out: nobody dresses like somebody near. */
  dressed: Appearance[];
  trams: readonly TramStretch[];
  paved: PavedGround[];
  pits: TreePit[];
  flagYaw: number;
  /** Whether it is time to pause. */
  late: () => boolean;
  /** `out` for people whom plain machines leave out. They draw their chances and take their ground all the same: the street around them is one on all machines. */
  busy: StreetLifeOut;
}

/** A place of the road with its direction, and the way out on one side. */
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
/** Of the pavement above the road. */
export const pavementM = 0.12;
const besideBlockM = 0.3;
/** Before and behind a house: some have steps or goods there. */
const beforeBlockM = 1.6;

export function sideFrame({ route }: Pick<WorldLayout, "route">, d: number, side: Side): SideFrame {
  const { x, z, alt, dirX, dirZ } = route.pointAt(route.wrap(d));
  return { x, z, alt, dx: dirX, dz: dirZ, rx: -dirZ * side, rz: dirX * side };
}

/** So far out from the road's middle, and so far along it. */
export const spotAt = ({ x, z, dx, dz, rx, rz }: SideFrame, out: number, along = 0): Spot => ({
  x: x + rx * out + dx * along,
  z: z + rz * out + dz * along,
});

export const routeYaw = ({ dx, dz }: Pick<SideFrame, "dx" | "dz">): number => Math.atan2(dz, dx);

/** Turns a prop's -z towards the road. */
export const sideYaw = (frame: SideFrame, side: Side): number => routeYaw(frame) + (side < 0 ? Math.PI : 0);

/** For people and others that look along their own z. */
export const facing = (fx: number, fz: number): number => Math.atan2(fx, fz);

/** Whether something so wide may stand there. */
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

/** Or so little beside it, and before or behind it. */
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

/** Of those that were placed so far. */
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
