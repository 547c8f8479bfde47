import type { BuildSite, HeightAt } from "../../landscape/buildSite";

/** Metres between two heights of the ground near a rider. At low graphics quality, the grid's own heights are drawn. */
const fineM = 4;

/**
 * Heights for things that a city puts on the ground, as riders will see it from near by. `groundAt` tells how it is
 * drawn now: a section is built while its ground is far and coarse, which lies 8 cm lower beside roads. Paths laid on
 * that would vanish in the lawn, and feet with them.
 */
export function nearGround(site: Pick<BuildSite, "layout" | "groundAt" | "preset">): HeightAt {
  const {
    layout: { grid, field },
    groundAt,
  } = site;
  return (x, z) =>
    Math.max(groundAt(x, z), site.preset.tier === "low" ? grid.heightAt(x, z) : field.sample(x, z, fineM).h);
}
