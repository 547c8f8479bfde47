import { type Steps, whole } from "../../core/steps";
import type { CoastSpec, LayoutLake, RouteEntry, RoutePath, ThemeId, WindGroup, WorldLayout } from "../records";
import { besideRoute } from "../routes/besideRoute";
import { routePathFor } from "../routes/catalog";
import { expandBox } from "../space/cells";
import { arcDistance } from "../routes/loopDistance";
import { hash3 } from "../space/random";
import { roadHalfWidthM } from "../routes/roadProfile";
import { RouteIndex } from "../routes/routeIndex";
import { themePresets } from "../routes/themes";
import { BridgeSpans } from "../terrain/bridgeSpans";
import { buildCoastProfile } from "../terrain/coastProfile";
import { HeightGrid } from "../terrain/heightGrid";
import { LandscapeLayout } from "./landscapeLayout";
import { linkNetworkFor } from "./links/linkNetwork";
import { riverPoints } from "../terrain/riverPoints";
import { TerrainField } from "../terrain/terrainField";
import { linkSectionsOf, mainSections } from "./worldSections";

/** Half the width of the flat band along roads: asphalt, shoulder, verge and a little more. */
const flatR = roadHalfWidthM + 0.9 + 5.68 + 1.5;
const marginM = 950;

/**
 * Lays out all that one ride's world is built from. Another theme than the entry's own gives the same road another
 * look.
 */
export const buildWorldLayout = (def: RouteEntry, themeId?: ThemeId): WorldLayout =>
  whole(worldLayoutSteps(def, themeId));

/** Does the work of `buildWorldLayout` with pauses. */
export function* worldLayoutSteps(def: RouteEntry, themeId: ThemeId = def.theme): Steps<WorldLayout> {
  const { seed, lake: worldLake, islands } = def;
  const theme = def.look && themeId === def.theme ? def.look : themePresets[themeId];
  const route = routePathFor(def);
  yield;
  const index = new RouteIndex(route);
  const bounds = expandBox(route.bounds(), marginM);
  const waterLevel = worldLake ? theme.water.level : null;

  const ponds = def.ponds.map(({ at, offset, r, depth }) => {
    const { x, z } = besideRoute(route, at * route.length, offset);
    return { x, z, r, depth, at: at * route.length };
  });
  const lakes = placeLakes(def, route);
  const coast = buildCoastProfile(def, route, flatR);
  const rivers = [...(def.river ? [def.river] : []), ...def.rivers]
    .map((river, k) => ({
      points: riverPoints(river, route, seed, k),
      width: river.width,
      depth: river.depth,
      bank: river.bank,
    }))
    .filter(({ points }) => points.length > 1);
  const field = new TerrainField(
    route,
    {
      shape: theme.shape,
      seed,
      flatR,
      islands,
      rivers,
      ponds,
      coast,
      lake: worldLake && { ...worldLake, level: theme.water.level },
      lakes: lakes.filter(({ sea }) => !sea),
    },
    index,
  );
  yield;
  const network = yield* linkNetworkFor(def, route, index, field, lakes, ponds);
  field.addRoads(network.links.map((link) => link.route));

  yield;
  const grid = new HeightGrid(field, seed);
  const bridges = new BridgeSpans(route, field, roadHalfWidthM);
  const windGroups = placeWind(def, route);
  const scenery = new LandscapeLayout({ def, route, field, grid, theme, waterLevel, bounds, windGroups, lakes });
  yield;
  const sections = mainSections(route, { lakes, ponds, windGroups, scenery });
  return {
    def,
    route,
    theme,
    index,
    field,
    grid,
    bounds,
    bridges,
    scenery,
    waterLevel,
    coast: coast ?? null,
    sections,
    lakes,
    windGroups,
    ...network,
    linkSections: linkSectionsOf(network.links, sections.length),
  };
}

function placeLakes({ lakes, coast }: RouteEntry, route: RoutePath): LayoutLake[] {
  return lakes.map(({ at: share, side, offset, r, depth = 6, drop = 2.5, boats = 0 }) => {
    const at = share * route.length;
    const { x, z, alt } = besideRoute(route, at, side * offset);
    const sea = coast !== undefined && coast.side === side && isWithin(coast, at, route.length);
    // A bay lies at the sea's level, however high the road runs above it.
    return { x, z, r, depth, at, boats, sea, level: sea ? coast.level : alt - drop };
  });
}

function isWithin({ from, to }: CoastSpec, at: number, length: number): boolean {
  return arcDistance(at, from * length, to * length, length) === 0;
}

/** Single turbines spread over the lap, then the wind parks. */
function placeWind({ windmills, windparks, seed }: RouteEntry, { length }: RoutePath): WindGroup[] {
  const single = Array.from({ length: windmills }, (_, t): WindGroup => ({
    at: ((t + 0.5 + (hash3(t, 3, seed) - 0.5) * 0.5) / windmills) * length,
    count: 1,
    side: 0,
    spread: 300,
  }));
  return [
    ...single,
    ...windparks.map(({ at, count, side }): WindGroup => ({
      at: at * length,
      count,
      side: side ?? 0,
      spread: 350 + 60 * count,
    })),
  ];
}
