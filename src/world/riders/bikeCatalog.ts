import { textHash } from "../../core/random";
import type { BikeType } from "../../core/settings";
import type { RouteEntry } from "../records";

type ModelledType = Exclude<BikeType, "road">;
type Point = readonly [x: number, y: number, z: number];

/** Metres on the bike: +X is the rider's left, +Y up, +Z forward, the ground at 0. */
export interface BikeModel {
  file: string;
  crankLength: number;
  /** Distance of the left pedal from the bike's middle. */
  pedalX: number;
  bottomBracket: Point;
  saddle: Point;
  /** Where the left hand holds the bar. */
  grip: Point;
  /** Where the left hand holds the drops, on bars that have any. */
  drop?: Point;
  /** The middle of the bar's upper part, on its left. */
  top?: Point;
  /** Whether one rides it sitting up. */
  upright?: boolean;
  /** How far riders bend their arms on an upright bike, in degrees; 0 is a straight arm. */
  elbow?: number;
}

export const bikeModels: Readonly<Record<ModelledType, BikeModel>> = {
  aero: {
    file: "models/bike_aero",
    crankLength: 0.187,
    pedalX: 0.121,
    bottomBracket: [0, 0.29, -0.092],
    saddle: [0, 1.052, -0.284],
    grip: [0.16, 1.03, 0.38],
    top: [0.095, 1.018, 0.315],
  },
  gravel: {
    file: "models/bike_gravel",
    crankLength: 0.179,
    pedalX: 0.109,
    bottomBracket: [0, 0.281, -0.098],
    saddle: [0, 1.046, -0.355],
    grip: [0.213, 0.987, 0.532],
    drop: [0.17, 0.771, 0.405],
    top: [0.117, 0.927, 0.409],
  },
  cruiser: {
    file: "models/bike_cruiser",
    crankLength: 0.126,
    pedalX: 0.126,
    bottomBracket: [0, 0.328, -0.084],
    saddle: [0, 0.857, -0.236],
    grip: [0.267, 0.993, 0.236],
    upright: true,
    elbow: 15,
  },
  stadtrad: {
    file: "models/bike_stadtrad",
    crankLength: 0.181,
    pedalX: 0.133,
    bottomBracket: [0, 0.317, -0.053],
    saddle: [0, 0.969, -0.29],
    grip: [0.265, 1.206, 0.31],
    upright: true,
  },
  mamachari: {
    file: "models/bike_mamachari",
    crankLength: 0.205,
    pedalX: 0.117,
    bottomBracket: [0, 0.3, -0.08],
    saddle: [0, 0.808, -0.295],
    grip: [0.19, 1.035, 0.14],
    upright: true,
  },
  beach: {
    file: "models/bike_beach",
    crankLength: 0.172,
    pedalX: 0.119,
    bottomBracket: [0, 0.314, -0.152],
    saddle: [0, 0.914, -0.306],
    grip: [0.259, 1.068, 0.139],
    upright: true,
  },
};

export const sportyBikes: readonly BikeType[] = ["road", "aero", "gravel"];

/** Factor on how fast people ride, by the type of their bike. */
export const bikePace: Readonly<Record<BikeType, number>> = {
  road: 1,
  aero: 1.05,
  gravel: 0.95,
  stadtrad: 0.72,
  mamachari: 0.65,
  cruiser: 0.7,
  beach: 0.66,
};

export type BikeZone = "land" | "city" | "coast";

const bikeMix: Readonly<Record<BikeZone, readonly (readonly [BikeType, number])[]>> = {
  land: [
    ["road", 0.7],
    ["aero", 0.15],
    ["gravel", 0.15],
  ],
  city: [
    ["road", 0.45],
    ["aero", 0.06],
    ["gravel", 0.09],
    ["stadtrad", 0.22],
    ["mamachari", 0.18],
  ],
  coast: [
    ["road", 0.5],
    ["aero", 0.08],
    ["gravel", 0.1],
    ["beach", 0.18],
    ["cruiser", 0.14],
  ],
};

const modelOf = (type: BikeType | undefined) =>
  type === undefined || type === "road" ? undefined : (bikeModels[type] as BikeModel | undefined);

export const isUprightBike = (type: BikeType | undefined): boolean => modelOf(type)?.upright === true;

/** Bend of the arms in degrees, for riders who sit up. */
export const bikeElbow = (type: BikeType | undefined): number => modelOf(type)?.elbow ?? 25;

/** Saddle height in metres above the bottom bracket, for a rider whose legs aren't known. */
export function defaultSaddleHeight(type: BikeType | undefined): number {
  const model = modelOf(type);
  if (!model) return 0.735;
  const base = 0.9075 - model.crankLength;
  if (!model.upright) return base;
  const [, y, z] = model.saddle;
  const reach = Math.hypot(y - model.bottomBracket[1], z - model.bottomBracket[2]);
  return Math.min(Math.max(reach + 0.12, base - 0.08), base - 0.02);
}

export function bikeZone({ city, theme }: Pick<RouteEntry, "city" | "theme">): BikeZone {
  if (city) return "city";
  return theme === "coast" || theme === "lake" ? "coast" : "land";
}

/** Picks a type of bike: always the same for the same rider on the same route. */
export function pickBikeType(key: string, zone: BikeZone, sportyOnly = false): BikeType {
  const candidates = bikeMix[zone].filter(([type]) => !sportyOnly || sportyBikes.includes(type));
  const total = candidates.reduce((sum, [, weight]) => sum + weight, 0);
  const x = (hash(key) / 2 ** 32) * total;
  let sum = 0;
  for (const [type, weight] of candidates) {
    sum += weight;
    if (sum > x) return type;
  }
  return candidates[0][0];
}

function hash(key: string): number {
  let h = textHash(key);
  h ^= h >>> 13;
  h = Math.imul(h, 1540483477);
  return (h ^ (h >>> 15)) >>> 0;
}
