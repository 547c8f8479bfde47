import type { Steps } from "../../../core/steps";
import type { WorldLayout, WorldSection } from "../../records";
import { archHalfWidthM, markArchesAt } from "../../routes/markPosts";
import { signPostM } from "../kit/signShapes";
import { roadStyleFor } from "../roadStyles";
import { fieldWall, type Profile, villageWall } from "./profiles";
import { chevrons, crossingSigns, curveWarnings, delineators, forkSigns, guardRails, kmStones } from "./roadside";
import { isInSection, roadSection } from "./roadSection";
import { archFootM, startArches } from "./startArch";
import type { Stand } from "./stands";
import { type Border, fieldBorderKind, fieldBorders, pastureBlocks, pastureFence, villageWalls } from "./walls";
import { warmUp } from "./warmUp";

/**
 * Ground taken by something that belongs to the road: from `a` to `b` along the route, and from `left` to `right`
 * across it, in metres from the road's middle.
 */
export interface RoadsideThing {
  a: number;
  b: number;
  left: number;
  right: number;
  isVillageWall?: true;
  /** Whether nothing stands there, and the ground is only kept free so that riders can read a sign. */
  isKeptFree?: true;
}

/**
 * Finds what stands beside the main road's asphalt: posts, signs, rails, walls, fences and the feet of arches. Walls
 * may reach into the next sections.
 */
export function* roadsideThings(
  world: WorldLayout,
  { a: from, b: to, villages }: Pick<WorldSection, "a" | "b" | "villages">,
  hasKmStones: boolean,
): Steps<RoadsideThing[]> {
  const isCity = world.def.city !== undefined;
  const section = roadSection({ world, from, to, isCity, style: roadStyleFor(world.theme.id, isCity) });
  yield* warmUp(world, from, to);
  const rails = guardRails(section);
  yield;
  const things = [
    ...rails.map((rail) => border(rail, 5.5, 5.8)),
    ...delineators(section, rails).map((post) => stand(post, 0.1)),
    ...(hasKmStones ? kmStones(section).map((stone) => stand(stone, 0.2)) : []),
    ...[...curveWarnings(section), ...chevrons(section), ...forkSigns(section).map((sign) => sign.stand)].map((sign) =>
      stand(sign, 0.7, 0.1),
    ),
    ...crossingSigns(section).flatMap(({ stand: { d, lat } }) => [
      { ...stand({ d, lat }, 1.05, 0.1), isKeptFree: true as const },
      ...[-signPostM, signPostM].map((post) => stand({ d, lat: lat + post }, 0.06)),
    ]),
    // More room along the road: barriers that begin right beside a foot would still reach into it.
    ...startArches(section).flatMap((d) => [-archFootM, archFootM].map((lat) => stand({ d, lat }, 0.65, 1.5))),
    ...markArchesAt(world.route)
      .filter((d) => isInSection(section, d))
      .flatMap((d) => [-archHalfWidthM, archHalfWidthM].map((lat) => stand({ d, lat }, 0.3, 1.5))),
    ...villages
      .flatMap((village) => villageWalls(section, village))
      .map((wall) => ({ ...borderOf(wall, villageWall), isVillageWall: true as const })),
  ];
  yield;
  const isVineyard = fieldBorderKind(section) === "vines";
  const fences = pastureBlocks(section)
    .map(({ block }) => pastureFence(section, block))
    .filter((fence) => fence !== undefined);
  things.push(...fences.map(fenceOf));
  for (const side of [-1, 1] as const) {
    things.push(...fieldBorders(section, side).map((wall) => (isVineyard ? borderOf(wall, fieldWall) : fenceOf(wall))));
    yield;
  }
  return things;
}

function stand({ d, lat }: Pick<Stand, "d" | "lat">, acrossM: number, alongM = acrossM): RoadsideThing {
  return { a: d - alongM, b: d + alongM, left: lat - acrossM, right: lat + acrossM };
}

function border({ a, b, side }: Pick<Border, "a" | "b" | "side">, nearM: number, farM: number): RoadsideThing {
  return side > 0 ? { a, b, left: nearM, right: farM } : { a, b, left: -farM, right: -nearM };
}

const borderOf = (wall: Border, profile: Profile) => border(wall, profile[0][0], profile.at(-1)![0]);
const fenceOf = (fence: Border) => border(fence, fence.lat - 0.1, fence.lat + 0.1);
