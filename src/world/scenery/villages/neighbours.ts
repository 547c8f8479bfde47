import { around, evenGround, houseCircle, isClearOf, isDryAndLevel } from "../../landscape/groundUse";
import { villageSide } from "../../landscape/villages";
import type { Circle, Side, VillageHouse, WorldLayout } from "../../records";
import { isAtRace } from "../../routes/eventSpots";
import { besideRoute } from "../../routes/besideRoute";
import { countedOn } from "../../routes/loopDistance";
import { routePlace } from "../../routes/routePlace";
import { villageSpread } from "../../routes/villageReach";
import { seededRandom } from "../../space/random";
import { civicSites } from "./civicSites";
import { houseExtent } from "./houseExtent";
import { alongPath, type Lane, laneHalfM } from "./lanes";
import { isOpenRoadside } from "./openRoadside";
import { findSquare, type VillageSquare } from "./squares";

/**
 * Kinds of houses that make a street varied: how wide their gables are and how far their roofs run, whether these run
 * along the road, and how far their fronts are from the road's middle. `tall` is the share with two storeys. Before the
 * nearest houses lie a wall and a narrow garden.
 */
const forms = [
  { share: 0.3, w: [6.8, 8.4], d: [7.8, 10], frontM: [9.9, 11.4], tall: 0.7 },
  { share: 0.2, w: [6.4, 7.6], d: [8.8, 11.4], frontM: [9.7, 11], tall: 0.5, isAlong: true },
  { share: 0.2, w: [5.8, 6.6], d: [6.6, 8], frontM: [9.7, 10.6], tall: 0 },
  { share: 0.15, w: [7.8, 9], d: [9, 10.4], frontM: [13, 16.5], tall: 1 },
  { share: 0.15, w: [6.6, 8], d: [9.4, 11.8], frontM: [12.5, 15.5], tall: 0.4, isAlong: true },
] as const;
/** Houses behind the street, one after every `everyHouses` others: a lane leads there between two houses. */
const backRow = { everyHouses: 3, frontM: [27, 33], laneM: 8.6 } as const;
/** Metres between houses, in turns: two stand side by side, then comes a garden with trees. */
const betweenM = [4.2, 8.5] as const;
/**
 * Houses on each side of the road for each house of the landscape. Beside a race there are fewer, as most people are on
 * the road.
 */
const shares = { usual: 0.8, race: 0.5 };
/** Least number of houses on each side of the road, even in a hamlet. */
const fewest = { usual: 5, race: 4 };
/**
 * Metres that stay open to both sides of the middle of a town hall or a station, and of a church, which riders see from
 * afar.
 */
const openM = { hall: 16, church: 22 };
/**
 * Metres from the road within which a church needs an open place before it. One further back looks over the street's
 * houses.
 */
const churchNearM = 40;
const stepM = 3;
const fromHouseM = 2.5;
const besideLaneM = 0.6;
const fromLandmarkM = 4;
/** Largest difference between the highest and the lowest ground below a house. */
const slopeM = 2.4;
const aboveWaterM = 0.8;
/** Metres within which one sees two houses at once. */
const inViewM = 36;
/** The `pick` of a street's own houses. It is above the shares of all themes, so that no model takes their place. */
const builtPick = 1;

interface Street {
  houses: VillageHouse[];
  square?: VillageSquare;
}

/**
 * Finds houses that make a street of a village, where those of the landscape leave room: close together on both sides,
 * with their fronts to the road. Those that would stand on its square find another place.
 */
export function neighbours(
  world: WorldLayout,
  village: number,
  lanes: readonly Lane[],
  taken: readonly Circle[],
): Street {
  const {
    def: { seed },
    scenery,
  } = world;
  const first = scenery.houses(village);
  const ways = lanes.flatMap(({ path }) => alongPath(path, 2)).map(([x, z]) => ({ x, z, r: laneHalfM + besideLaneM }));
  const site = { world, random: seededRandom(seed * 11 + 5 + 7919 * village), houses: [...first], ways, taken };
  for (const side of [-1, 1] as const) addRow(site, village, side);
  const street = site.houses.slice(first.length);
  const square = findSquare(world, village, street.map(groundOf), [...taken, ...ways]);
  if (!square) return { houses: street };
  const moving = street.filter((house) => !isClearOf([square], house, groundOf(house).r));
  const rest = { ...site, houses: site.houses.filter((house) => !moving.includes(house)), taken: [...taken, square] };
  addRow(rest, village, villageSide(world, village), moving.length);
  return { houses: rest.houses.slice(first.length), square };
}

/** The ground around a house that landmarks and a square leave free. */
const groundOf = ({ x, z, w, d }: Pick<VillageHouse, "x" | "z" | "w" | "d">): Circle => ({
  x,
  z,
  r: Math.hypot(w, d) / 2 + fromLandmarkM,
});

interface Site {
  world: WorldLayout;
  random: () => number;
  houses: VillageHouse[];
  /** Ground of the ways to other houses. */
  ways: readonly Circle[];
  taken: readonly Circle[];
}

/**
 * Adds a row of houses along one side of the road. It grows from the village's middle to both ends, so that no house
 * stands far from the others. At a race it grows ahead first: who starts a ride there leaves through the whole of it.
 */
function addRow(site: Site, village: number, side: Side, wanted?: number): void {
  const {
    world,
    world: { def, route },
    random,
    houses,
  } = site;
  const spec = def.villages[village];
  const centreM = spec.at * route.length;
  const reachM = villageSpread(spec) / 2 + 10;
  // Before a church beside the road lies an open place.
  const churches = houses
    .filter(({ kind }) => kind === "church")
    .flatMap(({ x, z }) => {
      const { d, lat } = routePlace(world, x, z) ?? { d: 0, lat: 0 };
      return lat * side > 0 && Math.abs(lat) < churchNearM
        ? [{ centreM: countedOn(route, d, centreM), halfM: openM.church }]
        : [];
    });
  const open = [
    ...civicSites(world, village)
      .filter((hall) => hall.side === side)
      .map((hall) => ({ centreM: hall.centreM, halfM: openM.hall })),
    ...churches,
  ];
  const place = isAtRace(world, centreM) ? "race" : "usual";
  const [ahead, back] = [1, -1].map((way) => ({ way, awayM: betweenM[0] / 2, houses: 0, hasLane: false }));
  for (let left = wanted ?? Math.max(fewest[place], Math.ceil(shares[place] * spec.houses)); left > 0;) {
    const end = ahead.awayM <= (place === "race" ? reachM : back.awayM) ? ahead : back;
    if (end.awayM > reachM) return;
    const atM = centreM + end.way * end.awayM;
    const isTaken =
      (!route.loop && (atM < 0 || atM > route.length)) ||
      open.some((place) => Math.abs(place.centreM - atM) < place.halfM);
    if (!isTaken && end.houses > 0 && end.houses % backRow.everyHouses === 0 && !end.hasLane) {
      end.hasLane = true;
      const house = houseAt(site, atM, end.way, side, true);
      if (house) {
        houses.push(house);
        left--;
        end.awayM += backRow.laneM - betweenM[0];
        continue;
      }
    }
    const house = isTaken ? undefined : houseAt(site, atM, end.way, side);
    if (house) {
      houses.push(house);
      left--;
      end.hasLane = false;
      end.awayM += houseExtent(world, house, route.wrap(atM)).alongM + betweenM[end.houses++ % 2] + random();
    } else end.awayM += stepM;
  }
}

/**
 * Tries once to find room for a house that begins at `fromM` and reaches on along the road, forwards or back. With
 * `isBehind` it stands behind the others, at the end of a lane that begins there.
 */
function houseAt(
  { world, random, houses, ways, taken }: Site,
  fromM: number,
  way: number,
  side: Side,
  isBehind = false,
): VillageHouse | undefined {
  const {
    grid,
    field,
    route,
    theme: {
      village: { walls, roofs },
    },
  } = world;
  const between = ([least, most]: readonly [number, number]) => least + (most - least) * random();
  const form = formOf(random());
  const [w, d, turned] = [between(form.w), between(form.d), "isAlong" in form ? Math.PI / 2 : 0];
  const [alongM, deepM] = turned > 0 ? [d, w] : [w, d];
  const atM = route.wrap(fromM + (way * (isBehind ? backRow.laneM - betweenM[0] : alongM)) / 2);
  const lateralM = between(isBehind ? backRow.frontM : form.frontM) + deepM / 2;
  const { x, z, dirX, dirZ } = besideRoute(route, atM, side * lateralM);
  // Houses stand a little askew: old ones were there before the road.
  const rot = Math.atan2(side * dirZ, -side * dirX) + turned + 0.16 * (random() - 0.5);
  const r = Math.hypot(w, d) / 2;
  const isFree = (circle: Circle) => fromWallsM({ x, z, rot, w, d }, circle) >= circle.r;
  if (
    !houses.every((other) => isFree(houseCircle(other, fromHouseM, 0.6))) ||
    !ways.every(isFree) ||
    !isClearOf(taken, { x, z }, groundOf({ x, z, w, d }).r)
  )
    return undefined;
  if (
    grid.dRoadAt(x, z) < lateralM - 1.5 ||
    field.riverClear(x, z) < r + 3 ||
    ![-alongM / 2, alongM / 2].every((m) => isOpenRoadside(world, route.wrap(atM + m), side))
  )
    return undefined;
  const y = evenGround(world, around(x, z, r), slopeM);
  if (y === undefined || !isDryAndLevel(world, x, z, { aboveWaterM }, () => y)) return undefined;
  const inView = houses.filter((other) => Math.hypot(other.x - x, other.z - z) < inViewM);
  /** Picks a colour that no neighbour in view has, while there is one. */
  const oneOf = (colours: readonly number[], part: "wall" | "roof") => {
    const fresh = colours.filter((colour) => !inView.some((other) => other[part] === colour));
    const choice = fresh.length > 0 ? fresh : colours;
    return choice[Math.floor(random() * choice.length)];
  };
  return {
    x,
    y,
    z,
    rot,
    w,
    d,
    h: random() < form.tall ? 5.3 + 0.9 * random() : 3.6 + 0.7 * random(),
    wall: oneOf(walls, "wall"),
    roof: oneOf(roofs, "roof"),
    kind: "house",
    origin: "street",
    pick: builtPick,
  };
}

function formOf(draw: number): (typeof forms)[number] {
  let left = draw;
  return forms.find(({ share }) => (left -= share) < 0) ?? forms[0];
}

/** How far a place is from a house's walls, 0 within them. */
function fromWallsM(
  { x, z, rot, w, d }: Pick<VillageHouse, "x" | "z" | "rot" | "w" | "d">,
  at: Pick<Circle, "x" | "z">,
): number {
  const [awayX, awayZ] = [at.x - x, at.z - z];
  const alongM = Math.abs(awayX * Math.cos(rot) - awayZ * Math.sin(rot)) - w / 2;
  const aheadM = Math.abs(awayX * Math.sin(rot) + awayZ * Math.cos(rot)) - d / 2;
  return Math.hypot(Math.max(0, alongM), Math.max(0, aheadM));
}
