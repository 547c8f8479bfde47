import { BufferAttribute, type BufferGeometry } from "three";
import { smoothStep } from "../../../core/easing";
import type { Steps } from "../../../core/steps";
import { housePavements } from "../../city/sites/houseGaps";
import { isCableStayed } from "../../city/sites/riverBridges";
import { ontoLandM } from "../../city/sites/severinBridge";
import { sectionIndexAt } from "../../landscape/worldSections";
import type { Side, Span } from "../../records";
import type { CityRoadMaterials, RoadKit } from "../roadKit";
import { fbmNoise } from "../../space/valueNoise";
import { intersectSpans, subtractSpans } from "../../routes/spans";
import { calmNormals } from "./calmNormals";
import { type CityLift, lifted } from "./cityLift";
import { extrudeAlongRoute, stationsOf, type StripOptions, type StripVertex } from "./extrude";
import { addApron, forkMouths, keepOffLinks, sharedEnds } from "./forkMouths";
import {
  gravelShoulder,
  gutterShape,
  kerbShape,
  onSide,
  type Profile,
  sandShoulder,
  sandShoulderMiddle,
  vergeBelowGravel,
  vergeProfile,
  walkBesideRows,
  walkShape,
} from "./profiles";
import type { RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { addSnowBank } from "./snowBank";
import { type Border, villageWalls } from "./walls";
import { type EdgeCover, grassCover, landBeside, sandCover, snowCover, vergeGroundMix } from "./vergeMix";

export interface CityStreet {
  paving: CityRoadMaterials;
  lift: CityLift;
}

const stepM = 2;

/** Builds shoulder or kerb, and the verge down to the land. */
export function* roadEdges(
  section: RoadSection,
  kit: RoadKit,
  meshes: SectionMeshes,
  street: CityStreet | undefined,
): Steps {
  const { world, from, to, tunnels } = section;
  const bridges = section.bridges.map((span): Span =>
    isCableStayed(world, span) ? [span[0] - ontoLandM, span[1] + ontoLandM] : span,
  );
  for (const side of [-1, 1] as const) {
    for (const [a, b] of subtractSpans(from, to, [...bridges, ...tunnels, ...sharedEnds(section, side)])) {
      const mouths = forkMouths(section, a, b, side);
      for (const mouth of mouths) addApron(section, kit, meshes, mouth, side);
      for (const piece of subtractSpans(a, b, mouths, 1e-6)) {
        if (street) yield* addKerb(section, meshes, street, piece, side);
        yield* addVerge(
          section,
          kit,
          meshes,
          piece,
          side,
          street || section.style.shoulder !== "gravel" ? vergeProfile : vergeBelowGravel,
        );
        if (!street) yield* addShoulder(section, kit, meshes, piece, side);
        yield;
      }
    }
  }
}

function* addKerb(
  section: RoadSection,
  meshes: SectionMeshes,
  { paving, lift }: CityStreet,
  [a, b]: Span,
  side: Side,
): Steps {
  const { route, start, world } = section;
  const move = lifted(lift, side);
  const strip = (from: number, to: number, profile: Profile, repeatM: number, more: Partial<StripOptions>) =>
    extrudeAlongRoute(
      route,
      from,
      to,
      onSide(profile, side),
      { step: stepM, vScale: repeatM, uMeters: repeatM, ...more },
      start,
    );
  // The gutter's stones lie across the road.
  meshes.add(strip(a, b, gutterShape, 2.4, { alongU: true }), paving.gutter, false);
  yield;
  meshes.add(strip(a, b, kerbShape, 1, { move }), paving.curb, false);
  yield;

  const keepOff = keepOffLinks(section);
  const narrow = (vertex: StripVertex) => {
    move(vertex);
    keepOff(vertex);
  };
  const walk = (from: number, to: number, profile: Profile) =>
    meshes.add(countFromKerb(strip(from, to, profile, 1.2, { alongU: true, move: narrow }), side), paving.walk, false);
  const houses = housePavements(world, sectionIndexAt(world, section.from))
    .filter((stretch) => stretch.side === side)
    .map(({ from, to }): Span => [from, to]);
  for (const [from, to] of intersectSpans(a, b, houses)) {
    walk(from, to, walkBesideRows);
    yield;
  }
  for (const [from, to] of subtractSpans(a, b, houses, 1e-6)) {
    walk(from, to, walkShape);
    yield;
  }
}

/**
 * Rows of slabs lie along the road and begin at the kerb, also on the left: otherwise the narrow strip would show a
 * loose half of every second slab.
 */
function countFromKerb(strip: BufferGeometry, side: Side): BufferGeometry {
  const { uv } = strip.attributes;
  const kerbV = uv.getY(uv.count - 1);
  if (side < 0) for (let i = 0; i < uv.count; i++) uv.setY(i, kerbV - uv.getY(i));
  return strip;
}

function* addVerge(
  section: RoadSection,
  kit: RoadKit,
  meshes: SectionMeshes,
  [a, b]: Span,
  side: Side,
  profile: Profile,
): Steps {
  const land = yield* landBeside(section, a, b, stepM, side * vergeProfile[3][0]);
  const shape = onSide(profile, side);
  const verge = extrudeAlongRoute(
    section.route,
    a,
    b,
    shape,
    { step: stepM, vScale: 6, ...(section.isCity && { move: keepOffLinks(section) }) },
    section.start,
  );
  meshes.add(verge, kit.terrainMat, false);
  yield;
  const walls = wallsAlong(section, a, b, side);
  const stations = stationsOf(a, b, stepM);
  // It is dark at the foot of a wall.
  const shadeAt = (station: number, besideM: number) =>
    besideM > 7 && besideM < 8.5 && walls.some((wall) => stations[station] >= wall.a && stations[station] <= wall.b)
      ? 0.75
      : 0;
  yield;
  yield* vergeGroundMix(verge, shape, section, land, edgeCover(section), intoLand(section), shadeAt);
  calmNormals(verge, section.route, stations, shape, (besideM) => smoothStep(6.4, 8, besideM));
  if (!section.isCity) yield* addSnowBank(section, kit, meshes, [a, b], side, land);
}

/**
 * Returns how far a verge has become the land's own ground at a place, 0 to 1. That changes sooner here and later
 * there, as nobody mows or grits in a straight line.
 */
function intoLand({
  world: {
    def: { seed },
  },
}: RoadSection): (besideM: number, x: number, z: number) => number {
  return (besideM, x, z) => {
    const wideM = 1.8 * fbmNoise(x / 11, z / 11, seed + 79, 2);
    return smoothStep(5.7 + Math.max(0, wideM), 7.8 + wideM, besideM);
  };
}

/** Finds the village walls beside a stretch, also those that begin in other sections. */
function wallsAlong(section: RoadSection, a: number, b: number, side: Side): Border[] {
  const {
    route,
    link,
    world: { def },
  } = section;
  if (link) return [];
  return def.villages
    .flatMap(({ at }, village) =>
      at * route.length > a - 110 && at * route.length < b + 110 ? villageWalls(section, village) : [],
    )
    .filter((wall) => wall.side === side);
}

function* addShoulder(section: RoadSection, kit: RoadKit, meshes: SectionMeshes, [a, b]: Span, side: Side): Steps {
  const { route, start, style } = section;
  const strip = (profile: Profile) =>
    extrudeAlongRoute(route, a, b, profile, { step: stepM, vScale: 3, uMeters: 3 }, start);
  if (style.shoulder === "gravel") {
    const shape = onSide(gravelShoulder, side);
    const gravel = strip(shape);
    addEdge(gravel, shape);
    meshes.add(gravel, kit.gravel, false);
    return;
  }
  const shape = onSide(isSnowy(section) ? gravelShoulder : sandShoulder, side);
  const beside = yield* landBeside(section, a, b, stepM, isSnowy(section) ? shape[0][0] : side * sandShoulderMiddle);
  const ground = strip(shape);
  meshes.add(ground, kit.terrainMat, false);
  yield* vergeGroundMix(ground, shape, section, beside, edgeCover(section));
}

function isSnowy({ style, world: { theme } }: RoadSection): boolean {
  return style.shoulder === "snow" || theme.road.snowEdge === true;
}

function edgeCover(section: RoadSection): EdgeCover {
  return isSnowy(section)
    ? snowCover
    : section.style.shoulder === "sand"
      ? sandCover(section.world.def.seed)
      : grassCover;
}

/** Tells the gravel's material where its outer edge is. */
export function addEdge(shoulder: BufferGeometry, profile: Profile): void {
  const outer = Float32Array.from({ length: shoulder.attributes.position.count }, (_, vertex) =>
    Math.abs(profile[vertex % profile.length][0]) > 4.61 ? 1 : 0,
  );
  shoulder.setAttribute("aEdge", new BufferAttribute(outer, 1));
}
