import type { Landform, ReliefShape, ThemeId, ThemePreset } from "../records";
import { themeIds, themePresets } from "../routes/themes";
import type { Relief } from "./relief";
import { alpineRelief } from "./reliefs/alpine";
import { canyonRelief } from "./reliefs/canyon";
import { coastRelief } from "./reliefs/coast";
import { farmlandRelief } from "./reliefs/farmland";
import { hillsRelief } from "./reliefs/hills";
import { lakeRelief } from "./reliefs/lake";
import { vineyardRelief } from "./reliefs/vineyard";
import { winterRelief } from "./reliefs/winter";

type Character = Omit<Landform, "id" | "relief">;

const gentle: Character = { valley: 200, basinFlat: 0.95, cliffs: false, shoreRough: 0, farDrop: 0.3 };

const characters: Readonly<Record<ThemeId, Character>> = {
  lake: gentle,
  hills: { ...gentle, valley: 220 },
  alpine: { ...gentle, valley: 340, basinFlat: 0.88, farDrop: 0.45 },
  coast: { ...gentle, cliffs: true, shoreRough: 0.34 },
  vineyard: { ...gentle, valley: 220 },
  canyon: { ...gentle, valley: 70, farDrop: 0.6 },
  winter: { ...gentle, valley: 300, basinFlat: 0.88, farDrop: 0.45 },
  farmland: gentle,
};

const reliefs: Readonly<Record<ThemeId, (seed: number, theme: ThemePreset) => Relief>> = {
  lake: lakeRelief,
  hills: hillsRelief,
  alpine: alpineRelief,
  coast: coastRelief,
  vineyard: (seed, { fields, sky }) => vineyardRelief(seed, fields, sky.sunAzim),
  canyon: canyonRelief,
  winter: winterRelief,
  farmland: (seed, { fields }) => farmlandRelief(seed, fields),
};

/**
 * Returns the landform of a theme, only for the theme's own shape record: whoever brings another one wants just what
 * its numbers say.
 */
export function landformFor(shape: ReliefShape, seed: number): Landform | undefined {
  const id = themeIds.find((theme) => themePresets[theme].shape === shape);
  return id && { id, relief: reliefs[id](seed, themePresets[id]), ...characters[id] };
}
