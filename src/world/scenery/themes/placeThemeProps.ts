import type { Steps } from "../../../core/steps";
import type { ThemeId } from "../../records";
import type { EggSink } from "../decor/eggSink";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { alpineScenes } from "./alpine";
import { canyonScenes } from "./canyon";
import { coastScenes } from "./coast";
import { farmlandScenes } from "./farmland";
import { type ThemeScene, ThemeSite } from "./themeSite";

/** Scenes by which one would know each region, in the order in which they take their ground. */
const themeScenes: Partial<Record<ThemeId, readonly ThemeScene[]>> = {
  alpine: alpineScenes,
  canyon: canyonScenes,
  coast: coastScenes,
  farmland: farmlandScenes,
};

/** Places the scenes of a region: things that belong together and tell of somebody. Only a few regions have any. */
export function* placeThemeProps(placer: SectionPlacer, sink: EggSink): Steps {
  const scenes = themeScenes[placer.world.theme.id];
  if (!scenes) return;
  const site = new ThemeSite(placer, sink);
  for (const scene of scenes) {
    yield* scene(site);
    yield;
  }
}
