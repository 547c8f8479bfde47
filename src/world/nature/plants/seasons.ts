import { Color } from "three";
import { smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import type { ScatterKind, ThemeId } from "../../records";
import { hash3 } from "../../space/random";
import { valueNoise } from "../../space/valueNoise";
import type { PlantKind, PlantModelEntry } from "../plantCatalog";
import { itemSize } from "./layer/vegetationLayer";

/** Models that a theme leaves out, whatever lists offer them there: they are of another season or another climate. */
const strangers: Partial<Record<ThemeId, RegExp>> = {
  // No autumn models, as leaves turn by place: see `turnLeaves`.
  hills: /autumn|herbst|bluete|bloom|flowering|kahl/,
  alpine: /autumn|herbst|fels_moos/,
  // Few models, as the lake's water shows them all again.
  lake: /autumn|herbst|bush_flowering|bush_berry|^tree_pine_a$/,
  farmland: /autumn|herbst|bluete/,
  vineyard: /bluete|bloom|^tree_pine_a$/,
  coast: /birke|kastanie|weide|willow|pappel|^tree_pine_a$/,
  winter: /^tn_laubbaum_kahl$/,
};
/** Models that grow in a theme in place of those that it leaves out. */
const natives: Partial<Record<ThemeId, Partial<Record<PlantKind, readonly PlantModelEntry[]>>>> = {
  hills: { poplar: [{ name: "tl_pappel", h: 14, low: "tl_pappel_low" }] },
  vineyard: { pine: [{ name: "tn_kiefer_knorrig", h: 8, low: "tn_kiefer_knorrig_low" }] },
  coast: {
    broadleaf: [{ name: "tree_olive_a", h: 5.5, low: "tree_olive_a_low" }],
    pine: [{ name: "tn_kiefer_knorrig", h: 8.5, low: "tn_kiefer_knorrig_low" }],
  },
};
/** Weights of the models that give a world its look: `w` among all of their kind, `wood` in woods. */
const leading: Partial<Record<ThemeId, Readonly<Record<string, Pick<PlantModelEntry, "w" | "wood">>>>> = {
  hills: { tl_buche: { w: 2.5, wood: 32 } },
  vineyard: { tree_cypress: { w: 4 } },
};

/** Tints of leaves from summer's green to the last copper of `turned`, in the order in which they turn. */
const summer = [
  [1, 1, 1],
  [0.88, 0.92, 0.79],
  [0.77, 0.82, 0.67],
  [1, 0.92, 0.73],
] as const;
const turned = [
  [1.35, 1.08, 0.7],
  [1.8, 1.12, 0.6],
  [2.3, 1.1, 0.5],
  [2.4, 0.92, 0.45],
  [2.3, 0.72, 0.4],
  [1.9, 0.55, 0.4],
] as const;
export const autumnPalette: readonly Color[] = [...summer, ...summer, ...turned].map(([r, g, b]) => new Color(r, g, b));
/** Size in metres of areas whose leaves turn at the same time: slopes and hollows have their own. */
const turnM = 210;

export const isTurning = (theme: ThemeId, kind: ScatterKind): boolean =>
  theme === "hills" && (kind === "broadleaf" || kind === "poplar");

/** Lets each tree's pick follow those around it, so that whole groups turn together and gradually. */
export function turnLeaves(items: Float32Array, seed: number): Float32Array {
  const turning = items.slice();
  for (let at = 0; at < items.length; at += itemSize) {
    const [x, z] = [items[at], items[at + 2]];
    const late = smoothStep(-0.6, 0.5, valueNoise(x / turnM, z / turnM, seed + 631));
    turning[at + 5] = clamp(0.86 * late + 0.3 * (hash3(Math.floor(x), Math.floor(z), seed + 632) - 0.4), 0, 0.999);
  }
  return turning;
}

/**
 * Whether a model fits the season and the climate of a theme. In winter, bushes must have snow on them: a green one
 * would look like summer.
 */
export const isInSeason = (theme: ThemeId, model: string, kind?: string): boolean =>
  !strangers[theme]?.test(model) && (theme !== "winter" || kind !== "bush" || /snow|schnee/.test(model));

/** Leaves out the models that don't fit a theme's season and climate, and adds those that grow in their place. */
export function inSeason(
  theme: ThemeId,
  kind: PlantKind,
  entries: readonly PlantModelEntry[],
): readonly PlantModelEntry[] {
  const kept = entries.filter(({ name }) => isInSeason(theme, name, kind));
  return [...kept, ...(natives[theme]?.[kind] ?? [])].map((entry) => ({ ...entry, ...leading[theme]?.[entry.name] }));
}
