import type { BuildSite, HeightAt } from "../../landscape/buildSite";

/** Metres between two heights of the ground around a rider. Plain machines draw the grid's own. */
const fineM = 4;

/**
 * What a city stands on: the ground as riders will see it. `groundAt` tells how it is drawn now. A section is built while its ground is
 * far and coarse, which lies 8 cm lower beside roads: paths would vanish in the lawn, and feet with them.
 */
export function nearGround(site: Pick<BuildSite, "layout" | "groundAt" | "preset">): HeightAt {
  const {
    layout: { grid, field },
    groundAt,
  } = site;
  return (x, z) =>
    Math.max(groundAt(x, z), site.preset.tier === "low" ? grid.heightAt(x, z) : field.sample(x, z, fineM).h);
}
