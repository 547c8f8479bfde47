import { whole } from "../src/core/steps";
import type { WorldLayout } from "../src/world/records";
import { standingBlocks } from "../src/world/city/houses/backgroundBlocks";
import { ColorMeshBuilder } from "../src/world/city/mesh/colorMeshBuilder";
import type { StandingPlace } from "../src/world/city/placements";
import { buildFronts } from "../src/world/city/section/fronts";
import { streetBlocks } from "../src/world/city/sites/streetBlocks";
import { ensureTramLines } from "../src/world/city/sites/tramLines";
import { planSkyline, skylineSpecs } from "../src/world/city/skyline/skylineBlocks";
import { buildStreetLife } from "../src/world/city/street/buildStreetLife";
import { CityDetailChunks } from "../src/world/city/street/cityDetailChunks";
import type { StreetLifeOut } from "../src/world/city/street/streetLifeContext";
import { besideRoute } from "../src/world/routes/besideRoute";
import type { DecorThing } from "./decorFaults";
import { StreetFloor } from "./streetFloor";
import { watchGrounds } from "./streetGrounds";

const never = () => false;
/** Least distance from the middle of a road to anything that stands beside it. */
const roadM = 5.7;
/** How far people may reach into things: they lean on counters. */
const touchM = 0.06;
/**
 * Height above their foot at which trees and lamps must be free: trees grow out of benches around them, and lamps out
 * of platforms.
 */
const footM = 0.3;
/** Distance from the middle of the chocolate museum to the end of its deck over the water. */
const museumDeckM = 70;

/** All that stands beside the city's road, with what is wrong about its place. */
export function cityThings(world: WorldLayout, heightAt: (x: number, z: number) => number): DecorThing[] {
  const { grid, field, route } = world;
  if (!world.def.city) return [];
  const floor = new StreetFloor(world, heightAt);
  const museum = world.scenery.citySites().find(({ kind }) => kind === "schoko");
  const isOnDeck = (x: number, z: number) =>
    museum !== undefined && Math.hypot(museum.x - x, museum.z - z) < museumDeckM;
  const thing = (
    name: string,
    kind: string,
    { x, z }: { x: number; z: number },
    r = 0,
    y = heightAt(x, z),
    isInside = false,
  ): DecorThing => ({
    name,
    kind,
    x,
    y,
    z,
    yaw: 0,
    scale: 1,
    atM: Math.max(0, field.nearestIdx(x, z)) * route.ds,
    faults: [
      grid.dRoadAt(x, z) < roadM + r && "on a road",
      (field.waterAt(x, z) !== undefined || field.riverClear(x, z) < r) && "in water",
      floor.faultAt({ x, y, z }, isOnDeck(x, z)),
      isInside && "in something else",
    ].filter((fault) => fault !== false),
  });
  for (const { i } of world.sections) whole(ensureTramLines(world, i));
  const built = world.sections.map((section) => {
    const out: StreetLifeOut = {
      walk: new ColorMeshBuilder(),
      chunks: new CityDetailChunks(world, section),
      trees: [],
      lamps: [],
      oldLamps: [],
    };
    const grounds = watchGrounds(out.chunks);
    const [main, glass, masses] = [0, 1, 2].map(() => new ColorMeshBuilder());
    whole(
      buildFronts(
        { w: world, sec: section, heightAt, late: never },
        { main, glass, masses, walk: out.walk },
        new CityDetailChunks(world, section),
      ),
    );
    whole(buildStreetLife(world, section, heightAt, out, streetBlocks(world, section.a - 120, section.b + 120), never));
    floor.add(out.walk, grounds, route.pointAt(section.a));
    return { section, out, grounds };
  });
  const streets = built.flatMap(({ section, out, grounds }) => {
    const isInside = (one: Record<"x" | "y" | "z", number>, r: number) =>
      grounds.some((ground) => ground.depthAt(one, r) > touchM);
    const all = (name: string, kind: string, list: readonly StandingPlace[], r: number, aboveM = 0) =>
      list.map((one) => thing(name, kind, one, r, one.y, isInside({ ...one, y: one.y + aboveM }, r)));
    // A walker's height is known only at some places of the way, and estimated in between: so only those places are
    // tested.
    const walks = out.chunks.list
      .flatMap(({ walkers }) => walkers)
      .flatMap(({ d, lat, range, floors }) =>
        floors.map((floorM, i) => {
          const { x, z, alt } = besideRoute(route, route.wrap(d + range * (i / (floors.length - 1) - 0.5)), lat);
          return { x, y: alt + floorM, z, s: 1 };
        }),
      );
    return [
      ...all("tree", "tree", out.trees, 0.3, footM),
      ...all("lamp", "lamp", [...out.lamps, ...out.oldLamps], 0.1, footM),
      ...out.chunks.list.flatMap(({ stand, coat, sit, chat }) => [
        ...all("person", "person", [...stand, ...coat, ...chat], 0.2),
        ...sit.map((one) => thing("person", "person", one, 0.2, one.y)),
      ]),
      ...all("walker", "person", walks, 0.2).filter(({ faults }) => faults.length > 0),
      ...out.chunks.list
        .flatMap(({ feet }) => feet.map((one) => thing("thing", "prop", one, 0, one.y)))
        .filter(({ faults }) => faults.length > 0),
      ...whole(standingBlocks(world, section, never)).map((block) =>
        thing("house behind the street", "house", block, Math.min(block.w, block.d) / 2),
      ),
    ];
  });
  const skyline = skylineSpecs
    .flatMap((spec) => whole(planSkyline(world, spec, never, false)))
    .map((building) => thing("house across the river", "house", building, 8));
  return [...streets, ...skyline];
}
