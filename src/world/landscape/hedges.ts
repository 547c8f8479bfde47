import { smoothStep } from "../../core/easing";
import type { CropFields, CropPlot, ThemePreset } from "../records";
import { roadHalfWidthM } from "../routes/roadProfile";
import { valueNoise } from "../space/valueNoise";
import { hasMeadows, meadows, meadowSeed } from "../terrain/meadows";
import type { ScatterLand, Spot } from "./scatterLand";

const clearM = roadHalfWidthM + 6;
/** Metres between the two plants that each cell adds to its hedge. */
const stepM = 2.1;

/** The plots of a theme that may have hedges. Alpine pastures have walls and fences instead. */
export function hedgeField(theme: ThemePreset, seed: number): { fields: CropFields; seed: number } | undefined {
  if (theme.fields) return { fields: theme.fields, seed };
  return hasMeadows(theme) && theme.id !== "alpine" ? { fields: meadows, seed: meadowSeed } : undefined;
}

/**
 * Plants a cell's piece of a hedge. Returns whether a hedge takes the place. Hedges run for a while, with a tree now
 * and then, and leave gaps that let riders look out.
 */
export function plantHedge(
  land: ScatterLand,
  { x, z, rules, draw, a, b, c }: Spot,
  { edge, toEdgeX, toEdgeZ }: CropPlot,
): boolean {
  const { grid, theme } = land.inp;
  const hedgeX = x + toEdgeX;
  const hedgeZ = z + toEdgeZ;
  const isFarmed = rules.hedgerow > 0;
  if (!isFarmed && theme.fields) return false;
  // Meadows have fewer hedges than fields.
  if (valueNoise(hedgeX / 120, hedgeZ / 120, land.seed + 511) < (isFarmed ? -0.05 : 0.3)) return false;
  if (c > smoothStep(clearM, clearM + 5, grid.dRoadAt(hedgeX, hedgeZ))) return true;
  const put = (kind: "broadleaf" | "poplar" | "bush", alongM: number, scale: number, pick: number) => {
    const away = Math.max(0.01, edge);
    const [px, pz] = [hedgeX - (alongM * toEdgeZ) / away, hedgeZ + (alongM * toEdgeX) / away];
    const y = grid.heightAt(px, pz);
    if (grid.dRoadAt(px, pz) <= clearM || land.isTaken(px, pz) || land.isWet(px, y, pz)) return;
    land.put(kind, px, y - (kind === "bush" ? 0.1 : 0.2), pz, 2 * Math.PI * draw(6) + alongM, scale, pick);
  };
  const isVineyard = theme.id === "vineyard";
  if (a < 0.2) put(isVineyard ? "poplar" : "broadleaf", 0, 0.75 + 0.5 * b, draw(5));
  else if (a < 0.42) put(isVineyard ? "poplar" : "broadleaf", 0, 0.34 + 0.25 * b, draw(5));
  else put("bush", 0, 1.2 + 0.8 * b, draw(5));
  put("bush", draw(12) < 0.5 ? stepM : -stepM, 1 + 0.8 * draw(13), draw(14));
  return true;
}
