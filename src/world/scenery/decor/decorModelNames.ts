import type { LandmarkKind, WorldLayout } from "../../records";
import type { QualityPreset } from "../../quality/preset";
import { sceneryModelNames } from "../catalog/placementGroups";
import { customLandmarkKinds, landmarkPropModels } from "../catalog/landmarkProps";
import { propModels } from "../catalog/propModels";
import type { PropSpec } from "../catalog/propSpec";
import { lookupCatalogEntry } from "../catalog/sceneryCatalog";
import { shortModelRange } from "../catalog/shortModelRange";
import { themeDecorKits, themeHerds } from "../catalog/themeDecorKits";
import { routeLandmarks } from "../landmarks/siting/routeLandmarks";
import { peopleModelNames } from "../people/eventPeople";

const shortM = 80;

/** Whether lighter models and fewer things will do. */
export function preferLowModels({ veg }: QualityPreset): boolean {
  return shortModelRange() || veg.modelNear < shortM;
}

/**
 * Whether the route has a landmark of its own in place of one of its recipe, whose clearing then stays empty: nobody
 * should meet two castles.
 */
export function landmarkHasCustomModel(world: WorldLayout, kind: LandmarkKind): boolean {
  return (
    customLandmarkKinds[kind] !== undefined &&
    routeLandmarks(world.def.id, world).some((landmark) => landmark.kind === customLandmarkKinds[kind])
  );
}

/** Files to load before a world's decor is made. */
export function decorModelNames(world: WorldLayout, preset: QualityPreset): string[] {
  const {
    def,
    theme: { id, water },
  } = world;
  const isLow = preferLowModels(preset);
  const kit = themeDecorKits[id];
  const specs: readonly (PropSpec | false | undefined)[] = [
    kit.lamp,
    kit.bench,
    ...kit.houses,
    ...kit.square,
    ...kit.roadside,
    ...kit.logs,
    ...themeHerds(id).map((herd) => herd.def),
    kit.garden,
    kit.church && propModels.church,
    kit.barn,
    kit.farm?.barn,
    kit.farm?.silo,
    ...(kit.farm?.extra ?? []),
    kit.pens && propModels.rail,
    kit.hay && propModels.hay,
    kit.boats && propModels.boat,
  ];
  const names = [
    ...specs.flatMap((spec) => (spec ? [spec.name] : [])),
    ...def.landmarks.flatMap(({ kind }) => (landmarkHasCustomModel(world, kind) ? [] : landmarkPropModels[kind])),
    // For a surprise along the route.
    ...(def.city || water.ice ? [] : [propModels.cow.name]),
    ...(def.city ? [] : [...sceneryModelNames(id), ...peopleModelNames(id, isLow)]),
    // Loaded beforehand, or the first turbines would look different from those that come later.
    ...(world.windGroups.length > 0 ? ["fa_wind_turbine"] : []),
  ];
  const lightAnimals = isLow
    ? names.flatMap((name) => {
        const entry = lookupCatalogEntry(name);
        return entry?.category === "animal" && entry.lowName ? [entry.lowName] : [];
      })
    : [];
  return [...new Set([...names, ...lightAnimals])];
}
