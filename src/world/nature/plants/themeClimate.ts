import type { ThemeId } from "../../records";

/** What grass a theme has. */
export type GrassClimate = "meadow" | "dry" | "dune" | "frost" | "alpine";

const others: Partial<Record<ThemeId, GrassClimate>> = {
  canyon: "dry",
  coast: "dune",
  winter: "frost",
  alpine: "alpine",
};

export const themeClimate = (theme: ThemeId): GrassClimate => others[theme] ?? "meadow";
