import type { CityBlock, Side, WorldLayout } from "../../records";
import { heightOn, type Profile, walkBesideRows, walkShape } from "../../road/section/profiles";
import { isBesideHouses } from "../sites/besideHouses";
import { plazaHeightAt } from "../sites/plaza";
import { sightPavingAt } from "../sites/sightPaving";
import { type PavedGround, pavementM, type Spot, type StreetLifeContext } from "./streetLifeContext";

const besideHouseM = 0.3;

/** Altitude of what lies under one's feet where no house stands: paving, or the ground. */
export function openFloorAt({ w, heightAt, paved }: StreetLifeContext, spot: Spot): number {
  const { x, z } = spot;
  let floor = -Infinity;
  for (const ground of paved) if (isOn(ground, spot)) floor = Math.max(floor, ground.topAt(spot));
  return floor > -Infinity
    ? floor
    : (plazaHeightAt(w, x, z) ?? sightPavingAt(w, heightAt, x, z) ?? heightAt(x, z) + 0.05);
}

/** Whether a spot lies on a piece of paving, whose corners may go around it in either direction. */
function isOn({ corners }: PavedGround, { x, z }: Spot): boolean {
  let turn = 0;
  for (let i = 0, last = corners.length - 1; i < corners.length; last = i++) {
    const [a, b] = [corners[last], corners[i]];
    const out = Math.sign((b.x - a.x) * (z - a.z) - (b.z - a.z) * (x - a.x));
    if (out !== 0 && out === -turn) return false;
    turn ||= out;
  }
  return true;
}

/** Shape of the road's own pavement, which slopes down where houses have theirs. */
export const roadPavement = (world: WorldLayout, at: number, side: Side): Profile =>
  isBesideHouses(world, at, side) ? walkBesideRows : walkShape;

function kerbsideAt({ w }: StreetLifeContext, d: number, side: Side, { x, z }: Spot): number {
  const { route } = w;
  const at = route.wrap(d);
  const road = route.pointAt(at);
  const outM = ((z - road.z) * road.dirX - (x - road.x) * road.dirZ) * side;
  const shape = roadPavement(w, at, side);
  return outM < shape.at(-1)![0] ? road.alt + heightOn(shape, outM) : -Infinity;
}

/** Altitude of what lies under one's feet at a spot beside the road: a pavement, other paving, or the ground. */
export function floorAt(ctx: StreetLifeContext, d: number, side: Side, spot: Spot): number {
  const {
    w: { route },
    blocks,
  } = ctx;
  // Each pavement reaches from its house straight to the road.
  const isBefore = ({ x, z, ax, az, w, off, side: own }: CityBlock) => {
    const [dx, dz] = [spot.x - x, spot.z - z];
    return own === side && Math.abs(dx * ax + dz * az) <= w / 2 + besideHouseM && Math.abs(dz * ax - dx * az) < off;
  };
  if (blocks.some(isBefore)) return route.altAt(route.wrap(d)) + pavementM;
  return Math.max(kerbsideAt(ctx, d, side, spot), openFloorAt(ctx, spot));
}
