import type { Steps } from "../../../core/steps";
import type { ThemeId } from "../../records";
import type { EggSink } from "../decor/eggSink";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { alpineScenes } from "./alpine";
import { canyonScenes } from "./canyon";
import { coastScenes } from "./coast";
import { farmlandScenes } from "./farmland";
import { type ThemeScene, ThemeSite } from "./themeSite";

/** What a friend would know each region by, in the order in which it takes its ground. */
const themeScenes: Partial<Record<ThemeId, readonly ThemeScene[]>> = {
  alpine: alpineScenes,
  canyon: canyonScenes,
  coast: coastScenes,
  farmland: farmlandScenes,
};

/** Things that belong together, in scenes that tell of somebody: there are some in a few regions only. */
export function* placeThemeProps(placer: SectionPlacer, sink: EggSink): Steps {
  const scenes = themeScenes[placer.world.theme.id];
  if (!scenes) return;
  const site = new ThemeSite(placer, sink);
  for (const scene of scenes) {
    yield* scene(site);
    yield;
  }
}
