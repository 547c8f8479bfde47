import { smoothUnit } from "../../core/easing";
import { finiteOr } from "../../core/numbers";
import type { CityEggSound, CityEggSoundSpot } from "../../world/city/sites/eggs";
import { clamp01 } from "../mixer/curves";

export type CityPlaceKind = CityEggSound;
/** Somewhere in the city that sounds: pigeons, a carnival band, a pub, a street musician, a party ship. */
export type CityPlace = CityEggSoundSpot;

interface KindRow {
  /** Share of the place's radius within which it notices a rider. */
  near: number;
  coolS: number;
  hasBed: boolean;
  /**
   * Metres from the place's middle to its edge, for places whose middle no rider reaches: pigeons stay 28 m off the
   * road.
   */
  edgeM?: number;
}

export const placeKinds: Readonly<Record<CityPlaceKind, KindRow>> = {
  tauben: { near: 0.35, coolS: 45, hasBed: false, edgeM: 8 },
  karneval: { near: 0.5, coolS: 90, hasBed: false },
  brauhaus: { near: 0.6, coolS: 8, hasBed: true },
  musik: { near: 1, coolS: 0, hasBed: true },
  party: { near: 1, coolS: 0, hasBed: true },
};

/** Loudness of a place, 0 to 1: full in the inner third of its radius, gone at the edge. */
export function placeGain(distanceM: number, radiusM: number): number {
  const radius = Math.max(1, finiteOr(radiusM, 60));
  if (!(distanceM < radius)) return 0;
  return smoothUnit(1 - (distanceM - radius / 3) / (radius - radius / 3));
}

/** Notices when somebody comes near, and not again too soon. */
export class PlaceTrigger {
  readonly #row: KindRow;
  #inside = false;
  #lastS = -Infinity;

  constructor(kind: CityPlaceKind) {
    this.#row = placeKinds[kind];
  }

  update(distanceM: number, radiusM: number, timeS: number): boolean {
    const wasInside = this.#inside;
    this.#inside = Number.isFinite(distanceM) && distanceM < Math.max(1, radiusM) * this.#row.near;
    if (!this.#inside || wasInside || timeS - this.#lastS < this.#row.coolS) return false;
    this.#lastS = timeS;
    return true;
  }
}

export function placePosition(place: CityPlace, timeS: number): { x: number; z: number } {
  try {
    const moved = place.pos?.(timeS);
    return moved && Number.isFinite(moved.x) && Number.isFinite(moved.z) ? moved : place;
  } catch {
    return place;
  }
}

/** Cutoff in Hz of the low-pass filter over the party ship's music, which sounds brighter the nearer the ship is. */
export const partyCutoff = (gain: number): number => 180 + 1400 * clamp01(gain) ** 2;
