import type { CropFields, ThemeId, ThemePreset } from "../records";

/**
 * Where a theme has no fields, its grassland is parted as well. A plot whose draw lies below `mown` is mown, below
 * `hay` in hay, above `high` uncut.
 */
export const meadows = {
  width: 52,
  length: 94,
  angle: 24,
  margin: 0,
  crops: [],
  mown: 0.22,
  hay: 0.36,
  high: 0.55,
} satisfies CropFields & Record<string, unknown>;
export const meadowSeed = 5;

const isMown: Readonly<Record<ThemeId, boolean>> = {
  lake: true,
  hills: true,
  alpine: true,
  coast: false,
  vineyard: false,
  canyon: false,
  winter: false,
  farmland: false,
};

/** Whether grassland is mown plot by plot. Not in a city: it has the name of a theme, but no farmers. */
export const hasMeadows = ({ id, village }: Pick<ThemePreset, "id" | "village">): boolean =>
  isMown[id] && village.barn > 0;
/** Coasts are grazed, not mown: turf is short and dry, and grass stands high where no sheep like it. */
export const hasPasture = ({ id }: Pick<ThemePreset, "id">): boolean => id === "coast";
/** Whether there are lawns: a city's grass belongs to parks. */
export const hasLawns = (theme: Pick<ThemePreset, "id" | "village">): boolean => isMown[theme.id] && !hasMeadows(theme);

/** Lakes have sandy shores even where the theme doesn't say so. */
export function sandPhotoWeight({ id, ground }: ThemePreset): number {
  return ground.sandPhoto > 0 ? ground.sandPhoto : id === "lake" ? 0.85 : 0;
}
