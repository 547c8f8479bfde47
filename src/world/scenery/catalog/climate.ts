import type { ThemeId } from "../../records";

type Climate = "temperate" | "mountains" | "coast" | "mediterranean" | "desert" | "winter";

const climates: Readonly<Record<ThemeId, Climate>> = {
  lake: "temperate",
  hills: "temperate",
  farmland: "temperate",
  alpine: "mountains",
  coast: "coast",
  vineyard: "mediterranean",
  canyon: "desert",
  winter: "winter",
};

/** Models that don't belong in a climate, whatever their own rows say. */
const strangers: readonly { names: RegExp; in: readonly Climate[] }[] = [
  { names: /acacia|akazie|^tree_d$|cactus|kaktus/, in: ["temperate", "mountains", "winter", "coast", "mediterranean"] },
  { names: /palm/, in: ["temperate", "mountains", "winter", "desert"] },
  { names: /^tn_kiefer|^tl_eiche/, in: ["temperate", "mountains", "winter", "coast"] },
  { names: /^(an_)?(cow|bull|sheep|pig)(_|$)/, in: ["desert"] },
];

/** Whether a model fits the theme's climate. What follows a "#" in its name only tells variants apart. */
export function assetAllowedInTheme(name: string, theme: ThemeId): boolean {
  const [model] = name.split("#");
  return !strangers.some((stranger) => stranger.in.includes(climates[theme]) && stranger.names.test(model));
}
