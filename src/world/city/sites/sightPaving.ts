import { oncePer } from "../../../core/oncePer";
import type { CitySiteKind, WorldLayout } from "../../records";

/** A rectangle in a building's own frame. */
export type Slab = readonly [x0: number, z0: number, x1: number, z1: number];

/**
 * Paving of the crane houses. They are turned, as their arms reach away from the road; all other sights lie along it.
 */
export const cranePaving = { turn: Math.PI / 2, house: [-39, -20.5, -1, 20.5], stairs: [23, -5.8, 33.2, 5.8] } as const;
/** Paving around the cable car's east station, from which the line runs towards -x. */
export const cablePaving: Slab = [-13, -13, 13, 16];
export const museumPaving: Slab = [-70, -26, 70, 26];
/** Paving below the main station and its forecourt, which lies towards +z. */
export const stationPaving: Slab = [-75, -46, 75, 74];

/** Paving that sights bring along. `topM` is its height above the ground at the site. */
const slabs: Readonly<Record<CitySiteKind, { slabs: readonly Slab[]; topM: number; turn?: number } | null>> = {
  kranhaus: { slabs: [cranePaving.house, cranePaving.stairs], topM: 0.15, turn: cranePaving.turn },
  schoko: { slabs: [museumPaving], topM: 0.35 },
  hbf: { slabs: [stationPaving], topM: 0.15 },
  seilbahn: { slabs: [cablePaving], topM: 0.25 },
  dom: null,
  grossStMartin: null,
  colonius: null,
  triangle: null,
  hohenzollern: null,
  severin: null,
  deutzerBruecke: null,
  ship: null,
};

interface PlacedSlab {
  x: number;
  z: number;
  cos: number;
  sin: number;
  slab: Slab;
  topM: number;
  reachM: number;
}

const placedSlabs = oncePer((world: WorldLayout): readonly PlacedSlab[] =>
  world.scenery.citySites().flatMap(({ kind, x, z, angle }) => {
    const paving = slabs[kind];
    if (!paving) return [];
    const turned = angle + (paving.turn ?? 0);
    return paving.slabs.map((slab) => ({
      x,
      z,
      cos: Math.cos(turned),
      sin: Math.sin(turned),
      slab,
      topM: paving.topM,
      reachM: Math.hypot(Math.max(-slab[0], slab[2]), Math.max(-slab[1], slab[3])) + 1,
    }));
  }),
);

/**
 * Finds the sight's paving at a place. Has to be quick: it is asked for each step that somebody may take in a street,
 * and for all grass.
 */
function slabAt(world: WorldLayout, x: number, z: number): PlacedSlab | undefined {
  for (const placed of placedSlabs(world)) {
    const dx = x - placed.x;
    const dz = z - placed.z;
    if (dx * dx + dz * dz > placed.reachM * placed.reachM) continue;
    const {
      cos,
      sin,
      slab: [x0, z0, x1, z1],
    } = placed;
    const along = dx * cos + dz * sin;
    const across = dz * cos - dx * sin;
    if (along > x0 && along < x1 && across > z0 && across < z1) return placed;
  }
  return undefined;
}

/** Whether one of the city's sights has its paving there. */
export const isSightPaved = (world: WorldLayout, x: number, z: number): boolean => slabAt(world, x, z) !== undefined;

/** Altitude of a sight's paving at a place; undefined beside it. */
export function sightPavingAt(
  world: WorldLayout,
  heightAt: (x: number, z: number) => number,
  x: number,
  z: number,
): number | undefined {
  const slab = slabAt(world, x, z);
  return slab && heightAt(slab.x, slab.z) + slab.topM;
}
