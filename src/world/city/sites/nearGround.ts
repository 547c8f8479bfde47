import type { HeightAt } from "../../landscape/buildSite";
import { isLowTier } from "../../quality/preset";
import type { WorldLayout } from "../../records";

/** Metres between two heights of the ground around a rider. Plain machines draw the grid's own. */
const fineM = 4;

/**
 * What a city stands on: the ground as riders will see it. `drawnAt` tells how it is drawn now. A section is built while its ground is
 * far and coarse, which lies 8 cm lower beside roads: paths would vanish in the lawn, and feet with them.
 */
export const nearGround = ({ grid, field }: Pick<WorldLayout, "grid" | "field">, drawnAt: HeightAt): HeightAt =>
  (x, z) => Math.max(drawnAt(x, z), isLowTier() ? grid.heightAt(x, z) : field.sample(x, z, fineM).h);
