import { smoothStep } from "../../../core/easing";
import { oncePer } from "../../../core/oncePer";
import { deepWaterAt } from "../../landscape/groundUse";
import type { WorldLayout } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { isCologne } from "./cologne";
import type { ReserveCircle } from "./reserveCircle";

export type CityEggKind =
  | "karneval"
  | "heinzel"
  | "weihnachtsmarkt"
  | "tuennes"
  | "koebes"
  | "musik"
  | "tauben"
  | "schloesser"
  | "partyschiff"
  | "sanddom"
  | "angler";

/**
 * Where riders find a little scene: route distance, metres beside the road (positive to the right), how much room it
 * takes, and how tall it is where it towers over people.
 */
export const cityEggTable: readonly { kind: CityEggKind; d: number; lat: number; r: number; tallM?: number }[] = [
  { kind: "karneval", d: 1000, lat: 20, r: 10, tallM: 6 },
  { kind: "heinzel", d: 1060, lat: -9.5, r: 3 },
  { kind: "weihnachtsmarkt", d: 1105, lat: 24, r: 11, tallM: 6.5 },
  { kind: "tuennes", d: 1150, lat: -9.6, r: 1.6 },
  { kind: "koebes", d: 1210, lat: -9.6, r: 2.2 },
  { kind: "musik", d: 7780, lat: 24, r: 6 },
  { kind: "tauben", d: 7880, lat: 28, r: 8 },
  { kind: "schloesser", d: 8215, lat: 6.6, r: 1.2 },
  { kind: "partyschiff", d: 8318, lat: 80, r: 22 },
  { kind: "sanddom", d: 9700, lat: -20, r: 6 },
  { kind: "angler", d: 4100, lat: -35, r: 3 },
];

export interface CityEggSite {
  kind: CityEggKind;
  d: number;
  lat: number;
  x: number;
  z: number;
  /** Altitude of the road there. */
  alt: number;
  /** Turns a scene so that its z axis points at the road. */
  yaw: number;
  r: number;
  tallM?: number;
}

export type CityEggSound = "karneval" | "musik" | "party" | "tauben" | "brauhaus";

export interface CityEggSoundSpot {
  kind: CityEggSound;
  x: number;
  z: number;
  /** How far away it is still heard, in metres. */
  r: number;
  /** Position at a given time, for sources that move. */
  pos?: (timeS: number) => { x: number; z: number };
}

const eggSoundKinds: Partial<Record<CityEggKind, CityEggSound>> = {
  karneval: "karneval",
  musik: "musik",
  partyschiff: "party",
  tauben: "tauben",
  koebes: "brauhaus",
};

/** Where the party ship was drawn last. `gesetzt` says whether it has been drawn at all. */
export const partyShipSpot = { x: 0, z: 0, gesetzt: false };

/** The party ship's z at a time. It goes up and down north of the railway bridge, under which it wouldn't fit. */
export const partyShipZ = ({ z }: Pick<CityEggSite, "z">, timeS: number): number =>
  z - 300 + 180 * Math.sin(0.011 * timeS);
/** The party ship's heading at a time. At both ends it turns around in about a minute, its bow away from the bank. */
export const partyShipYaw = (timeS: number): number =>
  Math.PI * (smoothStep(-0.35, 0.35, Math.cos(0.011 * timeS)) - 1.5);
/**
 * The party ship's x at a time. While it turns, it moves out by half its length: its stern comes no nearer to the bank.
 */
export const partyShipX = ({ x }: Pick<CityEggSite, "x">, timeS: number): number =>
  x + 19 * Math.cos(partyShipYaw(timeS));

/** Horizontal distance from an angler to the tip of the fishing rod. */
export const rodM = 4.6;
const farthestShoreM = 40;
const deepM = 0.3;

/**
 * Moves a place away from the road until a fishing rod held there reaches over water. Returns `lat` unchanged if there
 * is no shore.
 */
function atShore(world: WorldLayout, d: number, lat: number): number {
  const way = Math.sign(lat);
  for (let moreM = 0; moreM <= farthestShoreM; moreM++) {
    const { x, z } = besideRoute(world.route, d, lat + way * (moreM + rodM));
    if (deepWaterAt(world, x, z, deepM) !== undefined) return lat + way * moreM;
  }
  return lat;
}

export const cityEggSites = oncePer((world: WorldLayout): readonly CityEggSite[] => {
  if (!isCologne(world)) return [];
  return cityEggTable.map(({ kind, d: spot, lat: wanted, r, tallM }) => {
    const d = world.route.wrap(spot);
    const lat = kind === "angler" ? atShore(world, d, wanted) : wanted;
    const { x, z, dirX, dirZ, alt } = besideRoute(world.route, d, lat);
    return { kind, d, lat, x, z, alt, yaw: lat >= 0 ? Math.atan2(dirZ, -dirX) : Math.atan2(-dirZ, dirX), r, tallM };
  });
});

export function cityEggReserves(world: WorldLayout): ReserveCircle[] {
  return cityEggSites(world).map(({ x, z, r }) => ({ x, z, r, ohneHaeuser: false }));
}

interface CityEggPoint {
  x: number;
  z: number;
  d: number;
  tallM?: number;
  /** Current position, for scenes that move. */
  now?: () => { x: number; z: number };
}

/** Places of the hidden scenes, where a ride celebrates that somebody has found one. */
export function cityEggPoints(world: WorldLayout): CityEggPoint[] {
  return cityEggSites(world).map(({ kind, x, z, d, tallM }) => {
    const point: CityEggPoint = { x, z, d, tallM };
    if (kind === "partyschiff") point.now = () => (partyShipSpot.gesetzt ? partyShipSpot : point);
    return point;
  });
}

export function cityEggSoundSpots(world: WorldLayout): CityEggSoundSpot[] {
  return cityEggSites(world).flatMap((site) => {
    const kind = eggSoundKinds[site.kind];
    if (!kind) return [];
    const spot: CityEggSoundSpot = { kind, x: site.x, z: site.z, r: Math.max(60, 4 * site.r) };
    if (site.kind === "partyschiff")
      spot.pos = (timeS) => (partyShipSpot.gesetzt ? partyShipSpot : { x: site.x, z: partyShipZ(site, timeS) });
    return [spot];
  });
}
