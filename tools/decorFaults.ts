import type { Place } from "../src/world/records";
import { roadHalfWidthM } from "../src/world/routes/roadProfile";
import { houseStand } from "../src/world/scenery/buildings/houseStand";
import { lookupCatalogEntry } from "../src/world/scenery/catalog/sceneryCatalog";
import { landmarkKeepouts } from "../src/world/scenery/landmarks/siting/landmarkKeepouts";
import { footprintOf, isInRoadside, overlapM } from "../src/world/scenery/placement/footprint";
import { houseModel } from "../src/world/scenery/placement/houseModel";
import { type HousePlot, housePlot, placeBeside } from "../src/world/scenery/placement/housePlot";
import { isLamp } from "../src/world/scenery/placement/isLamp";
import type { ModelSize } from "../src/world/scenery/placement/modelShelf";
import type { Placed } from "../src/world/scenery/placement/placed";
import { villageHomes } from "../src/world/scenery/villages/homes";
import type { SectionPlacer } from "../src/world/scenery/placement/sectionPlacer";

/** Something beside the road. Its place is found as if every model had its file. */
export interface DecorThing extends Placed {
  kind: string;
  /** Metres along the route. */
  atM: number;
  /** What is wrong with its place. */
  faults: readonly string[];
}

export type ThingKind = "thing" | "animal" | "person" | "afloat" | "house";

/** How a thing stands, and who put it there. */
export interface Standing {
  thing: Placed;
  kind: ThingKind;
  size: ModelSize;
  placer: SectionPlacer;
  ground: HousePlot;
}

/** What hangs at least so high over a road is out of everybody's way. */
const overheadM = 3;
const postM = 0.3;
const eavesM = 4;
/** Tolerance for distances to the road, which the grid knows only roughly. */
const roughlyM = 0.2;
const hoverM = 0.35;
/** How deep a thing may be in the ground. On a slope, that is more for a tower than for a bench. */
const sunkM = (heightM: number): number => Math.max(0.4, Math.min(0.35 * heightM, 0.5 + 0.03 * heightM));
/**
 * How far things may overlap: in metres, or as a share of the thinnest side, whichever is more. They may touch, and a
 * model rarely fills the corners of its box.
 */
const touchM = { least: 0.12, share: 0.3 };
/** Least distance between two people: friends stand close together. */
const shoulderM = 0.35;
const cellM = 32;
const corners = [
  [-1, -1],
  [-1, 1],
  [1, -1],
  [1, 1],
] as const;

export function standingOf(thing: Placed, kind: ThingKind, placer: SectionPlacer): Standing {
  const size = placer.shelf.size(thing.name)!;
  // Of slim things only the post meets others, and a mast's feet stand in a square.
  const base = isSlim(thing.name)
    ? { ...size, x: postM, z: postM }
    : thing.name === "power_pylon"
      ? { ...size, x: size.z }
      : size;
  return { thing, kind, size, placer, ground: footprintOf(thing, base) };
}

/** Houses that the program builds itself. */
export function builtHouses(placer: SectionPlacer): Standing[] {
  const {
    world: { theme },
    section: { villages },
    shelf,
  } = placer;
  return villages
    .flatMap((village) => villageHomes(placer.world, village).houses)
    .filter((house) => !houseModel(shelf, theme, house))
    .map((house) => {
      const ground = housePlot(placer, house);
      const { y } = houseStand(house, placer.groundAt, () => ground.yaw);
      return {
        thing: { name: house.kind, x: house.x, y, z: house.z, yaw: ground.yaw, scale: 1 },
        kind: "house",
        size: { x: house.w, y: eavesM, z: house.d },
        placer,
        ground,
      };
    });
}

/** Only a post or a trunk touches the ground. What it carries may reach over other things. */
const isSlim = (name: string): boolean => isLamp(name) || /flag|schirm|tent|gazebo|baum_|saguaro|yucca/.test(name);
/** Things whose feet stand in water. */
const isForWater = (name: string): boolean => /pier|jetty|wrack/.test(name);
const isFence = (name: string): boolean =>
  lookupCatalogEntry(name)?.category === "fence" || /wall|fence|hedge/.test(name);
/** Barriers, for which the start's arch keeps room already. */
const isBarrier = (name: string): boolean => name.includes("barrier");
const isRock = (name: string): boolean =>
  lookupCatalogEntry(name)?.category === "rock" || /rock|fels|klippe/.test(name);

/** What is wrong with the ground on which a thing stands. */
export function groundFaults(standing: Standing): string[] {
  const {
    thing: { name, x, y, z },
    kind,
    ground,
    placer,
    placer: { world, groundAt },
  } = standing;
  const middleM = groundAt(x, z);
  const places = [[0, 0] as const, ...corners].map(([u, v]): Place =>
    placeBeside(ground, (u * ground.w) / 2, (v * ground.d) / 2),
  );
  const isOnRoad =
    y < middleM + overheadM && places.some(([atX, atZ]) => world.grid.dRoadAt(atX, atZ) < roadHalfWidthM - roughlyM);
  const level = world.field.waterAt(x, z) ?? -Infinity;
  const isSwimming = kind === "afloat" || isForWater(name) || (kind === "animal" && middleM < level);
  return [
    isOnRoad && "on a road",
    !isSwimming && middleM < level && y < level - 1.5 && "in water",
    !isSwimming && middleM >= level && hoversM(standing) > hoverM && !isCarried(standing) && "in the air",
    !isSwimming && isBuried(standing) && "in the ground",
    isInRoadside(placer, isBarrier(name) ? { ...ground, w: postM } : ground, -touchM.least) &&
      "in what belongs to the road",
    !isSwimming &&
      y < middleM + overheadM &&
      placer.ground.isAmongPlants(x, z, Math.min(ground.w, ground.d, 4) / 3) &&
      "in a plant",
  ].filter((fault) => fault !== false);
}

/** How far the foot that is highest above the ground is from it. */
function hoversM({ thing, size, ground, placer: { groundAt } }: Standing): number {
  const { x, y, z, yaw, rise = 0, riseAhead = 0 } = thing;
  const stand = houseStand({ x, z, rot: yaw, w: ground.w - 1, d: ground.d - 1 }, groundAt, () => yaw);
  // Masonry below a house reaches down to the ground.
  if (size.y > 2.4 && Math.abs(stand.y - y - 0.15) < 0.01) return 0;
  return Math.max(
    ...corners.map(([u, v]) => {
      const [right, ahead] = [0.35 * u * ground.w, 0.35 * v * ground.d];
      return y + rise * right + riseAhead * ahead - groundAt(...placeBeside(ground, right, ahead));
    }),
  );
}

/** Whether it stands on something else. Great sights have floors of their own. */
function isCarried({ thing, kind, ground, placer }: Standing): boolean {
  return (
    (kind === "person" &&
      landmarkKeepouts(placer.world).some(({ x, z, r }) => Math.hypot(x - thing.x, z - thing.z) < r)) ||
    placer.placed.some((other) => {
      const size = placer.shelf.size(other.name)!;
      return (
        other !== thing &&
        other.y < thing.y &&
        thing.y < other.y + size.y + 0.1 &&
        overlapM(footprintOf(other, size), ground) > 0
      );
    })
  );
}

function isBuried({ thing: { name, x, y, z }, size, placer: { groundAt } }: Standing): boolean {
  // Rails lie level on a bank of stones.
  return !isRock(name) && !name.includes("gleis") && groundAt(x, z) - y > sunkM(size.y);
}

/** Pairs of things that stand in each other. */
export function* entangled(all: readonly Standing[]): Generator<[Standing, Standing]> {
  const cells = new Map<string, Standing[]>();
  for (const standing of all) {
    const {
      ground: { x, z, w, d },
    } = standing;
    const r = Math.hypot(w, d) / 2;
    const near = new Set<Standing>();
    for (let ix = Math.floor((x - r) / cellM); ix <= Math.floor((x + r) / cellM); ix++) {
      for (let iz = Math.floor((z - r) / cellM); iz <= Math.floor((z + r) / cellM); iz++) {
        const cell = cells.get(`${ix} ${iz}`) ?? [];
        for (const other of cell) near.add(other);
        cell.push(standing);
        cells.set(`${ix} ${iz}`, cell);
      }
    }
    for (const other of near) if (isInside(standing, other)) yield [standing, other];
  }
}

function isInside(a: Standing, b: Standing): boolean {
  const both = (is: (name: string) => boolean) => is(a.thing.name) && is(b.thing.name);
  // Fences meet at their corners, and rocks grow out of each other.
  if (both(isFence) || both(isRock)) return false;
  const kinds = [a.kind, b.kind];
  if (kinds.every((kind) => kind === "person"))
    return Math.hypot(a.thing.x - b.thing.x, a.thing.z - b.thing.z) < shoulderM;
  // People sit on a grandstand's benches, and sell below a market stall's roof.
  if (kinds.includes("person") && [a, b].some(({ thing: { name } }) => /^(pr_grandstand|market_stall)/.test(name)))
    return false;
  const sharedM = Math.min(a.thing.y + a.size.y, b.thing.y + b.size.y) - Math.max(a.thing.y, b.thing.y);
  const thinnestM = Math.min(a.ground.w, a.ground.d, b.ground.w, b.ground.d);
  return (
    sharedM > 0.3 * Math.min(a.size.y, b.size.y) &&
    overlapM(a.ground, b.ground) > Math.max(touchM.least, touchM.share * thinnestM)
  );
}
