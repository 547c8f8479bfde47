import type { Steps } from "../../../core/steps";
import type { Span } from "../../records";
import type { CityRoadMaterials, RoadKit } from "../roadKit";
import { routeSurfaces, surfaceSpans } from "../surfaces";
import { intersectSpans, subtractSpans } from "../../routes/spans";
import { extrudeAlongRoute } from "./extrude";
import { asphaltStrips } from "./forkMouths";
import { roadProfile } from "./profiles";
import type { RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";

/**
 * Builds the road's surface of asphalt, cobbles and gravel. Returns the materials of paving, if the section needs any,
 * and the stretches of asphalt.
 */
export function* roadSurface(
  section: RoadSection,
  kit: RoadKit,
  meshes: SectionMeshes,
): Steps<{ paving?: CityRoadMaterials; asphalt: readonly Span[] }> {
  const {
    world: { def },
    route,
    from,
    to,
    link,
    isCity,
    start,
  } = section;
  const surfaces = link ? [] : routeSurfaces(def, route.length);
  const gravel = surfaceSpans(surfaces, "gravel");
  const cobbles = surfaceSpans(surfaces, "cobble");
  if (isCity) {
    for (const row of def.city!.rows)
      if (row.style === "altstadt") cobbles.push([row.from * route.length, row.to * route.length]);
  }
  const paved = intersectSpans(from, to, cobbles);
  const paving = isCity || paved.length > 0 ? yield* kit.city() : undefined;

  const surface = (a: number, b: number, repeatM: number) =>
    extrudeAlongRoute(route, a, b, roadProfile, { step: 2, vScale: repeatM, uMeters: repeatM }, start);
  const asphalt = subtractSpans(from, to, [...cobbles, ...gravel], 1e-6);
  for (const strip of asphalt.flatMap(([a, b]) => asphaltStrips(section, a, b)))
    meshes.add(strip, link ? kit.linkAsphalt : kit.asphalt, false);
  if (paving) for (const [a, b] of paved) meshes.add(surface(a, b, 2.4), paving.cobble, false);
  for (const [a, b] of intersectSpans(from, to, gravel)) meshes.add(surface(a, b, 2.2), kit.gravelRoad, false);
  return { paving, asphalt };
}
