import type { Steps } from "../../../core/steps";
import type { CityBlock, WorldLayout } from "../../records";
import { houseOn, type HouseReach, houseReach } from "../houses/houseReach";
import { buildStreetFront, type RoadGround } from "../houses/streetFront";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import type { CityExtrasContext } from "../records";
import { streetBlocks } from "../sites/streetBlocks";
import { onTramLine, tramLinesNear } from "../sites/tramLines";
import type { CityDetailChunks } from "../street/cityDetailChunks";
import { paveAround } from "../street/setPieces/paving";
import { kerbM } from "../street/streetLifeContext";

/** Distance from the road's middle to the kerb where a tram runs between the road and the houses. */
const tramKerbM = 12.5;

/** How far beyond a stretch of road its houses may have neighbours. */
const neighbourM = 100;
/** Widest gap between neighbours that becomes a square. Where it is wider, the row of houses ends. */
const widestGapM = 70;

/**
 * Finds the houses between two route distances, each with the room that its neighbours leave to it, and whether its row
 * ends there.
 */
export function streetHouses(
  world: WorldLayout,
  from: number,
  to: number,
): { block: CityBlock; reach: HouseReach; isLast: boolean }[] {
  const around = streetBlocks(world, from - neighbourM, to + neighbourM);
  const rows = new Map([-1, 1].map((side) => [side, around.filter((block) => block.side === side)]));
  return around
    .filter(({ at }) => at >= from && at < to)
    .map((block) => {
      const row = rows.get(block.side)!;
      const place = row.indexOf(block);
      const isNear = (other: CityBlock | undefined) =>
        other !== undefined && Math.abs(other.at - block.at) - (other.w + block.w) / 2 < widestGapM;
      return {
        block,
        reach: houseReach(block, row[place - 1], row[place + 1]),
        isLast: !isNear(row[place - 1]) || !isNear(row[place + 1]),
      };
    });
}

interface FrontBuilders {
  main: ColorMeshBuilder;
  glass: ColorMeshBuilder;
  walk: ColorMeshBuilder;
  /** Plain boxes in place of the houses, by which the camera finds out whether they hide the rider. */
  masses: ColorMeshBuilder;
}

export function* buildFronts(
  { w: world, sec: { a, b }, heightAt, late }: Pick<CityExtrasContext, "w" | "sec" | "heightAt" | "late">,
  { main, glass, walk, masses }: FrontBuilders,
  chunks: CityDetailChunks,
): Steps {
  const { route, grid } = world;
  const trams = tramLinesNear(world, (a + b) / 2);
  const ground: RoadGround = { altAt: (d) => route.pointAt(route.wrap(d)).alt, dRoadAt: (x, z) => grid.dRoadAt(x, z) };
  for (const { block, reach, isLast } of streetHouses(world, a, b)) {
    const { at, side } = block;
    const house = houseOn(block, reach);
    const { x, z, ax, az, w, d, h } = house;
    const alt = ground.altAt(at);
    const kerb = onTramLine(trams, at, side, 2) ? tramKerbM : kerbM;
    buildStreetFront({ main, glass, walk, detail: chunks.at(at).detail }, block, alt, heightAt, kerb, ground, reach);
    if (isLast) paveAround(walk, house, heightAt, side);
    masses.frame(x, alt, z, Math.atan2(az, ax)).box(-w / 2, 0, -d / 2, w / 2, h, d / 2, 0, { skipDown: true });
    if (late()) yield;
  }
}
