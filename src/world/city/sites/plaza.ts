import { oncePer } from "../../../core/oncePer";
import type { Circle, CityBlock, WorldLayout } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { isCologne } from "./cologne";
import type { ReserveCircle } from "./reserveCircle";

/**
 * Frame of the square around the cathedral. Its places are measured along the route and to the right of it, from the
 * point of the road that the cathedral stands beside.
 */
export interface PlazaFrame {
  /** Route distance. */
  at: number;
  x: number;
  z: number;
  /** Direction of the route in x and z. */
  ux: number;
  uz: number;
  /** Altitude of the paving. */
  y: number;
  /** Distance from the road to the cathedral's axis, to the right. */
  lat: number;
}

/** Range, its lower end first. */
type Reach = readonly [from: number, to: number];

/** Steps lead up to the platform on which the cathedral stands. */
export const plazaSteps = { count: 6, treadM: 0.45, riseM: 0.15 } as const;
export const platformRiseM = plazaSteps.count * plazaSteps.riseM;
const stairM = plazaSteps.count * plazaSteps.treadM;

/**
 * The platform below the cathedral. `across` is measured from the cathedral's axis; `cornerM` is cut off at each
 * corner.
 */
export const platform = { along: [-104, 86], across: [-64, 62], cornerM: 8 } as const satisfies Record<
  string,
  Reach | number
>;
const { along: platformAlong, across: platformAcross, cornerM } = platform;

/**
 * Extent of the square. Before the cathedral's west front, up to `westTo`, it is less deep than beside the cathedral.
 */
export const plaza = {
  along: [-215, 92],
  across: [7.45, 176],
  westAcross: [7.45, 150],
  westTo: -104,
} as const satisfies Record<string, Reach | number>;

export const brickMuseum = { along: [-205, -128], across: [100, 149] } as const satisfies Record<string, Reach>;
export const concreteMuseum = { along: [-352, -282], across: [108, 150] } as const satisfies Record<string, Reach>;
const middle = ([from, to]: Reach): number => (from + to) / 2;

/** Distance from the middle of any road within which nothing is paved and nothing stands. */
const besideRoadM = 6;

/**
 * Corner of the square where another road runs into the route: its paving goes on up to that road's kerb. `along` lists
 * places along the route.
 */
interface PlazaCorner {
  along: number[];
  /**
   * For each place of `along`, how far across the square the road's kerb is, and where the square's own paving or its
   * steps begin.
   */
  kerb: number[];
  inner: number[];
}

/** Where the corner begins along the route, and its depth at the square's west edge. */
const cornerFrom = -240;
export const cornerAcross = 80;
const cornerStepM = 4;
/** Greatest distance from the route at which the kerb of the other road is looked for. */
const mergeReachM = 30;
const roadKerbM = 5.2;
/** The square's own edge, as points along and across, which leaves room for the other road. */
const cutCorner = [
  [plaza.along[0], 16],
  [-196, plaza.across[0]],
  [-184, 5.7],
] as const;

/** Scenes that riders are to find on the square: route distance, distance beside the road, and radius. */
const eggSpots = [
  { at: 7780, across: 24, r: 6 },
  { at: 7880, across: 28, r: 8 },
] as const;

const apostelnAtM = 2150;
const apostelnAcrossM = 92;

/** Frame of the cathedral's square; null in towns without a cathedral. */
export const plazaFrame = oncePer(({ def, route, scenery }: WorldLayout): PlazaFrame | null => {
  const cathedral = def.city && scenery.citySites().find(({ kind }) => kind === "dom");
  if (!cathedral) return null;
  const { at, lat } = cathedral;
  const { x, z, dirX, dirZ, alt } = route.pointAt(at);
  return { at, x, z, ux: dirX, uz: dirZ, y: alt + 0.1, lat };
});

export const plazaCorner = oncePer((world: WorldLayout): PlazaCorner | null => {
  const frame = plazaFrame(world);
  if (!frame) return null;
  const [[edge], , [to]] = cutCorner;
  const kerbAt = (along: number) => {
    let across = mergeReachM;
    while (across > roadKerbM && world.grid.dRoadAt(...plazaToWorld(frame, along, across)) > roadKerbM) across -= 0.1;
    return across;
  };
  const first = kerbAt(cornerFrom);
  const along: number[] = [];
  for (let at = cornerFrom; at < edge; at += cornerStepM) along.push(at);
  // Twice, as the inner edge jumps to the square's own paving there.
  along.push(edge, edge);
  for (let at = edge + cornerStepM; at < to; at += cornerStepM) along.push(at);
  // From there on the two roads become one, which soon has a kerb of its own.
  along.push(to, to + cornerStepM, to + 2 * cornerStepM);
  const beyond = along.indexOf(edge);
  const inner = along.map((at, i) => {
    if (i <= beyond) return first + ((cornerAcross - first) * (at - cornerFrom)) / (edge - cornerFrom);
    const [[a0, q0], [a1, q1]] = at <= cutCorner[1][0] ? [cutCorner[0], cutCorner[1]] : [cutCorner[1], cutCorner[2]];
    return Math.max(cutCorner[2][1], q0 + ((q1 - q0) * (at - a0)) / (a1 - a0));
  });
  return { along, kerb: along.map((at, i) => Math.min(inner[i], kerbAt(at))), inner };
});

function isInCorner(world: WorldLayout, along: number, across: number): boolean {
  if (along < cornerFrom || along >= cutCorner[2][0] || across < roadKerbM || across > cornerAcross) return false;
  const corner = plazaCorner(world)!;
  const next = corner.along.findIndex((at) => at > along);
  const share = (along - corner.along[next - 1]) / (corner.along[next] - corner.along[next - 1]);
  const at = (line: readonly number[]) => line[next - 1] + (line[next] - line[next - 1]) * share;
  return across >= at(corner.kerb) && across <= at(corner.inner);
}

export function plazaToWorld({ x, z, ux, uz }: PlazaFrame, along: number, across: number): [x: number, z: number] {
  return [x + along * ux - across * uz, z + along * uz + across * ux];
}

export function worldToPlaza(frame: PlazaFrame, x: number, z: number): [along: number, across: number] {
  const [dx, dz] = [x - frame.x, z - frame.z];
  return [dx * frame.ux + dz * frame.uz, dz * frame.ux - dx * frame.uz];
}

export function onCathedralPlatform({ lat }: PlazaFrame, along: number, across: number): boolean {
  const toEdge = (value: number, [from, to]: Reach) => Math.min(value - from, to - value);
  const alongM = toEdge(along, platformAlong);
  const acrossM = toEdge(across - lat, platformAcross);
  return alongM >= 0 && acrossM >= 0 && alongM + acrossM >= cornerM;
}

/** Altitude of the cathedral's platform. */
export function plazaLevel(world: WorldLayout): number | undefined {
  const frame = plazaFrame(world);
  return frame ? frame.y + platformRiseM : undefined;
}

/** Altitude of the paving on which somebody walks there; undefined beside the square. */
export function plazaHeightAt(world: WorldLayout, x: number, z: number): number | undefined {
  const frame = plazaFrame(world);
  if (!frame) return undefined;
  const [along, across] = worldToPlaza(frame, x, z);
  if (onCathedralPlatform(frame, along, across)) return frame.y + platformRiseM;
  const aside = across - frame.lat;
  const isBeside = (value: number, [from, to]: Reach) => from + cornerM < value && value < to - cornerM;
  if (isBeside(along, platformAlong) && aside < platformAcross[0]) {
    const step = stepAt(aside - platformAcross[0]);
    if (step > 0) return frame.y + step * plazaSteps.riseM;
  }
  if (isBeside(aside, platformAcross) && along < platformAlong[0]) {
    const step = stepAt(along - platformAlong[0]);
    if (step > 0) return frame.y + step * plazaSteps.riseM;
  }
  return isOnPlaza(along, across) || isInCorner(world, along, across) ? frame.y : undefined;
}

/** Number of the step, counted from below. `fromEdgeM` is negative before the platform. */
function stepAt(fromEdgeM: number): number {
  // A hair more, as a step's own edge belongs to it.
  return Math.min(plazaSteps.count, Math.floor((fromEdgeM + stairM + 1e-9) / plazaSteps.treadM) + 1);
}

function isOnPlaza(along: number, across: number): boolean {
  const [from, to] = along < plaza.westTo ? plaza.westAcross : plaza.across;
  return along >= plaza.along[0] && along <= plaza.along[1] && across >= from && across <= to;
}

/** Whether a place keeps away from the hidden scenes by `marginM`. */
export function clearOfEggSpots({ at }: PlazaFrame, along: number, across: number, marginM: number): boolean {
  return eggSpots.every((spot) => Math.hypot(at + along - spot.at, across - spot.across) >= spot.r + marginM);
}

/** Whether a place is clear of all roads: the square ends where another road passes it. */
export function clearOfRoads(
  { grid }: Pick<WorldLayout, "grid">,
  frame: PlazaFrame,
  along: number,
  across: number,
): boolean {
  return grid.dRoadAt(...plazaToWorld(frame, along, across)) >= besideRoadM;
}

export interface ChurchSite {
  x: number;
  z: number;
  /** Angle from the world's x axis towards its z axis. */
  rot: number;
  /** Route distance. */
  at: number;
}

/** Site of the church St. Kunibert. It stands north of the cathedral and is built together with it. */
export function stKunibertSite(world: WorldLayout): ChurchSite | undefined {
  const frame = plazaFrame(world);
  return frame && isCologne(world) ? { x: -205, z: -1500, rot: 0, at: frame.at } : undefined;
}

export function stApostelnSite(world: WorldLayout): ChurchSite | undefined {
  if (!plazaFrame(world) || !isCologne(world)) return undefined;
  const { x, z, dirX, dirZ } = besideRoute(world.route, apostelnAtM, apostelnAcrossM);
  return { x, z, rot: Math.atan2(dirZ, dirX) + Math.PI, at: apostelnAtM };
}

const gapM = 26;

/**
 * Whether the houses of a street leave out this place: the cathedral's square is open towards the road, and so is the
 * way to the old town's church, which nobody would see behind them.
 */
export function isOpenTown(
  world: WorldLayout,
  { at, side, x, z }: Pick<CityBlock, "at" | "side" | "x" | "z">,
): boolean {
  const church = world.scenery.citySites().find(({ kind }) => kind === "grossStMartin");
  const isBeforeChurch = church !== undefined && side === Math.sign(church.lat) && Math.abs(at - church.at) < gapM / 2;
  return isBeforeChurch || plazaHeightAt(world, x, z) !== undefined;
}

/** Ground that museums and churches need for themselves. */
export function plazaKeepouts(world: WorldLayout): ReserveCircle[] {
  const frame = plazaFrame(world);
  if (!frame) return [];
  const around = ({ along, across }: typeof brickMuseum | typeof concreteMuseum): { x: number; z: number } => {
    const [x, z] = plazaToWorld(frame, middle(along), middle(across));
    return { x, z };
  };
  const reserves = [
    { ...around(brickMuseum), r: 50, ohneHaeuser: true },
    { ...around(concreteMuseum), r: 58, ohneHaeuser: false },
  ];
  const [kunibert, aposteln] = [stKunibertSite(world), stApostelnSite(world)];
  if (kunibert) reserves.push({ x: kunibert.x, z: kunibert.z, r: 52, ohneHaeuser: true });
  if (aposteln) {
    const { x, z } = besideRoute(world.route, aposteln.at, 26);
    // The second circle keeps the way to the church's door free.
    reserves.push({ x: aposteln.x, z: aposteln.z, r: 46, ohneHaeuser: false }, { x, z, r: 9, ohneHaeuser: true });
  }
  return reserves;
}

const tileM = 30;

/** Circles that cover the square's paving, so that nothing grows through it. */
export function plazaPaving(world: WorldLayout): Circle[] {
  const frame = plazaFrame(world);
  if (!frame) return [];
  const circles: Circle[] = [];
  for (let along = plaza.along[0] + tileM / 2; along < plaza.along[1] + tileM / 2; along += tileM) {
    const [from, to] = along + tileM / 2 <= plaza.westTo ? plaza.westAcross : plaza.across;
    for (let across = from + tileM / 2; across < to + tileM / 2; across += tileM) {
      const [x, z] = plazaToWorld(frame, along, across);
      circles.push({ x, z, r: tileM * Math.SQRT1_2 });
    }
  }
  return circles;
}
