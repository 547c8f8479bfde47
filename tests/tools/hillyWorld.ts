import type {
  FieldOptions,
  LayoutInput,
  RouteEntry,
  RouteGeometry,
  RoutePath as Path,
  ThemeId,
} from "../../src/world/records";
import { expandBox } from "../../src/world/space/cells";
import { RoutePath } from "../../src/world/routes/routePath";
import { themePresets } from "../../src/world/routes/themes";
import { HeightGrid } from "../../src/world/terrain/heightGrid";
import { TerrainField } from "../../src/world/terrain/terrainField";

/**
 * A circular loop around the origin over two hills, turning right from its easternmost place. Only its altitude varies,
 * its curvature is the same everywhere.
 */
export function hillyLoop(more: Partial<RouteGeometry> = {}): Path {
  const lengthM = 10_000;
  const quarter = { len: lengthM / 4, turn: 90 };
  return new RoutePath({
    id: "hills",
    loop: true,
    path: {
      type: "turtle",
      start: [lengthM / 2 / Math.PI, 0],
      heading: 90,
      steps: [quarter, quarter, quarter, quarter],
    },
    elevation: [
      [0, 100],
      [0.25, 220],
      [0.5, 100],
      [0.75, 190],
    ],
    ...more,
  });
}

export function plainGround(theme: ThemeId, more: Partial<FieldOptions> = {}): FieldOptions {
  return { shape: themePresets[theme].shape, seed: 7, flatR: 12.68, rivers: [], ponds: [], lakes: [], ...more };
}

/** What the layout of a landscape starts from: a hilly loop with the given features. */
export function hillyLand(
  theme: ThemeId,
  features: Partial<RouteEntry> = {},
  ground: Partial<FieldOptions> = {},
  route = hillyLoop(),
): LayoutInput {
  const field = new TerrainField(route, plainGround(theme, ground));
  const def: RouteEntry = {
    id: "hills",
    name: () => "",
    blurb: () => "",
    theme,
    seed: 7,
    loop: route.loop,
    laps: [1],
    windmills: 0,
    boats: 0,
    path: { type: "turtle", start: [0, 0], heading: 0, steps: [] },
    elevation: [],
    zones: [],
    villages: [],
    lakes: [],
    rivers: [],
    ponds: [],
    windparks: [],
    landmarks: [],
    ...features,
  };
  return {
    def,
    route,
    field,
    grid: new HeightGrid(field, def.seed),
    theme: features.look ?? themePresets[theme],
    waterLevel: null,
    bounds: expandBox(route.bounds(), 950),
    windGroups: [],
    lakes: [],
  };
}
