import { lerp } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { seededRandom } from "../../../core/random";
import type { HeightAt } from "../../landscape/buildSite";
import type { CityBlock, CityStyle } from "../../records";
import type { HouseBuilders } from "./houseParts";
import { houseOn, type HouseReach } from "./houseReach";
import { buildOfficeBlock } from "./officeBlock";
import { buildOldTownHouse } from "./oldTownHouse";
import { buildPavementStrip, type KerbPlace } from "./pavementStrip";
import { buildRowHouses } from "./rowHouses";

const houseBuilders: Readonly<Record<CityStyle, typeof buildRowHouses>> = {
  block: buildRowHouses,
  office: buildOfficeBlock,
  altstadt: buildOldTownHouse,
};

/** Metres by which the pavement goes on beyond the block. */
const beyondM = 0.3;
/**
 * Where the kerb bends by more than the first of these before a block, its pavement is laid in pieces as long as the
 * second. In metres.
 */
const [bentM, pieceM] = [0.1, 5];

/** What a front needs to know of the roads. */
export interface RoadGround {
  /** The route's altitude at a distance. */
  altAt: (d: number) => number;
  dRoadAt: HeightAt;
}

/**
 * Builds one block of a row with its pavement, which is as wide as the whole plot. `kerbM` is how far the kerb lies
 * from the road's middle.
 */
export function buildStreetFront(
  to: HouseBuilders,
  given: CityBlock,
  roadY: number,
  heightAt: HeightAt,
  kerbM: number,
  ground?: RoadGround,
  reach: HouseReach = { metres: [given.w / 2, given.w / 2], isFree: [false, false] },
): void {
  const block = ground ? pushClearOfRoad(given, ground.dRoadAt) : given;
  const { x, z, ax, az, side, off, w, d, at, pick, style } = block;
  const lowest = Math.min(...corners(block).map((corner) => heightAt(...corner)));
  const base = Math.max(lowest, roadY);
  const y0 = Math.min(lowest, roadY) - 0.6;
  const yaw = Math.atan2(az, ax) + (side < 0 ? Math.PI : 0);
  const house = houseOn(block, reach);
  for (const builder of [to.main, to.glass, to.detail]) builder.frame(house.x, 0, house.z, yaw);
  to.walk.frame(x, 0, z, yaw);

  const random = seededRandom(Math.floor(at * 7.3) + Math.floor(pick * 1_000_000));
  houseBuilders[style](to, house, y0, base, random);

  const kerbAt = (x: number): KerbPlace =>
    !ground
      ? { x, alt: roadY, shift: 0 }
      : {
          x,
          alt: ground.altAt(at + side * x),
          shift: clamp(kerbM - ground.dRoadAt(...placeOf(block, x, kerbM - off)), -1.5, off - kerbM - d / 2 - 0.3),
        };
  const endM = w / 2 + beyondM;
  const [left, middle, right] = [-endM, 0, endM].map(kerbAt);
  // In a bend, a single piece would lie on the road.
  const isBent = Math.abs(middle.shift - (left.shift + right.shift) / 2) > bentM;
  const pieces = Math.ceil(w / pieceM);
  const places = isBent
    ? Array.from({ length: pieces + 1 }, (_, i) => kerbAt(lerp(-endM, endM, i / pieces)))
    : [left, right];
  for (let i = 1; i < places.length; i++) buildPavementStrip(to.walk, block, kerbM, [places[i - 1], places[i]], lowest);
}

/**
 * Finds a place on the ground: `along` metres to the right of somebody who stands behind the house, `out` metres away
 * from the road.
 */
function placeOf({ x, z, ax, az, side }: CityBlock, along: number, out: number): [x: number, z: number] {
  return [x + side * (ax * along - az * out), z + side * (az * along + ax * out)];
}

function corners(block: CityBlock): [x: number, z: number][] {
  const [along, out] = [block.w / 2, block.d / 2];
  return [
    [-along, -out],
    [along, -out],
    [along, out],
    [-along, out],
  ].map(([a, o]) => placeOf(block, a, o));
}

/**
 * Moves a block away from the road where that bends or another one comes near, until both corners of its front are as
 * far from the road as the front's middle should be.
 */
function pushClearOfRoad(block: CityBlock, dRoadAt: HeightAt): CityBlock {
  const nominal = block.off - block.d / 2;
  const missing = Math.max(
    ...corners(block)
      .slice(0, 2)
      .map((corner) => nominal - dRoadAt(...corner)),
  );
  if (missing < 0.02) return block;
  const [x, z] = placeOf(block, 0, missing);
  return { ...block, x, z, off: block.off + missing };
}
