import type { ThemeId, ThemePreset } from "../records";
import { alpineTheme } from "./themes/alpine";
import { canyonTheme } from "./themes/canyon";
import { coastTheme } from "./themes/coast";
import { farmlandTheme } from "./themes/farmland";
import { hillsTheme } from "./themes/hills";
import { lakeTheme } from "./themes/lake";
import { vineyardTheme } from "./themes/vineyard";
import { winterTheme } from "./themes/winter";

export { cityLook } from "./themes/city";

export const themePresets: Readonly<Record<ThemeId, ThemePreset>> = {
  lake: lakeTheme,
  hills: hillsTheme,
  alpine: alpineTheme,
  coast: coastTheme,
  vineyard: vineyardTheme,
  canyon: canyonTheme,
  winter: winterTheme,
  farmland: farmlandTheme,
};

export const themeIds = Object.keys(themePresets) as ThemeId[];
