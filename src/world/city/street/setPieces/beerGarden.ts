import type { Point } from "../../../mesh/polygons";
import type { Side } from "../../../records";
import { FacadeCell } from "../../atlas/facadeCells";
import { pickColor } from "../props/furniture";
import { addBeerTableSet, addLightChain, addServingHut, addUmbrella } from "../props/tables";
import { floorAt } from "../floorAt";
import { scatterCrowd, seatAtTable } from "../streetPeople";
import {
  routeYaw,
  type SideFrame,
  sideFrame,
  spotAt,
  type StreetLifeContext,
  streetSpotFree,
} from "../streetLifeContext";
import { pave } from "./paving";

export const umbrellaColors = [0xf1eee6, 0xc23b2e, 0x2f6e4a, 0xe8d8b0, 0x2b4f86, 0xd9a43a];
const lanes = [26.1, 28.4];
const umbrellaM = 1.7;

/**
 * Adds a beer garden beside the road, with every other row of tables under umbrellas. There is none unless its corners
 * are free.
 */
export function buildBeerGarden(ctx: StreetLifeContext, d: number, side: Side): void {
  const { w, heightAt, rnd, out, taken } = ctx;
  const frame = sideFrame(w, d, side);
  const corners = [spotAt(frame, 25, -1), spotAt(frame, 29.5, -1), spotAt(frame, 29.5, 16), spotAt(frame, 25, 16)];
  if (corners.some((corner) => !streetSpotFree(ctx, corner, 0.5))) return;
  pave(
    out.walk,
    corners.map(({ x, z }): Point => [x, heightAt(x, z) + 0.07, z]),
    { color: 0xd8c9a6, cell: FacadeCell.ROOFFLAT, scale: 2 },
  );
  const { detail } = out.chunks.at(d);
  const umbrella = pickColor(umbrellaColors, rnd());
  const tables = [0, 1, 2, 3].flatMap((row) =>
    lanes.map((lane) => ({ ...spotAt(frame, lane, 1.5 + 3.6 * row), hasUmbrella: row % 2 === 0 })),
  );
  // Leaves out tables where a tree stands.
  for (const table of tables.filter(({ hasUmbrella, ...spot }) =>
    taken.hasRoom(spot, hasUmbrella ? umbrellaM + 0.1 : 1.2),
  )) {
    const y = heightAt(table.x, table.z) + 0.07;
    addBeerTableSet(detail.frame(table.x, y, table.z, routeYaw(frame)));
    taken.take(table, routeYaw(frame), 2 * umbrellaM);
    if (table.hasUmbrella) addUmbrella(detail, 0, 0, umbrella, umbrellaM);
    for (const across of [-1, 1] as const) {
      for (const along of [-0.6, 0.55]) if (rnd() < 0.55) seatAtTable(ctx, d, table, y, frame, along, across, 0.66);
    }
  }
  const hasHut = placeServingHut(ctx, d, side, 27.2, 19.5, 2.3, 3);
  lightGarden(ctx, d, frame, hasHut);
}

/** A chain of bulbs over the tables, from side to side. */
function lightGarden({ heightAt, out }: StreetLifeContext, d: number, frame: SideFrame, hasHut: boolean): void {
  const { detail, lights } = out.chunks.at(d);
  const ground = ([outM, along]: readonly [number, number]): Point => {
    const { x, z } = spotAt(frame, outM, along);
    return [x, heightAt(x, z), z];
  };
  addLightChain(
    detail.frame(),
    (
      [
        [25, -0.7],
        [29.3, 6.9],
        [25, 15.6],
      ] as const
    ).map(ground),
    3.7,
  );
  // Places that get as much light at night as the ground before a shop.
  const spots = [2.5, 7, 11.5].flatMap((along) => lanes.map((lane) => [lane, along] as const));
  if (hasHut) spots.push([27.2, 17]);
  for (const spot of spots) {
    const [x, y, z] = ground(spot);
    lights.push({ x, y, z });
  }
}

/**
 * Adds a hut with people who wait beside it. Its counter looks back at the tables, unless `yaw` turns it. Returns
 * whether there was room.
 */
export function placeServingHut(
  ctx: StreetLifeContext,
  d: number,
  side: Side,
  outM: number,
  along: number,
  radius: number,
  queueM: number,
  yaw?: number,
): boolean {
  const frame = sideFrame(ctx.w, d, side);
  const hut = spotAt(frame, outM, along);
  if (!streetSpotFree(ctx, hut, radius)) return false;
  const turn = yaw ?? routeYaw(frame) - Math.PI / 2;
  addServingHut(ctx.out.chunks.at(d).detail.frame(hut.x, floorAt(ctx, d + along, side, hut), hut.z, turn));
  ctx.taken.take(hut, turn, 3.6, 2.9);
  scatterCrowd(ctx, d, { ...spotAt(frame, outM - queueM, along), count: 4, radius: 2.5, side });
  return true;
}
