import { BufferAttribute, type BufferGeometry } from "three";
import { smoothStep } from "../../../core/easing";
import type { Steps } from "../../../core/steps";
import type { Side, Span } from "../../records";
import type { GroundMix } from "../../terrain/tiles/groundMix";
import type { CityRoadMaterials, RoadKit } from "../roadKit";
import { type CityLift, lifted } from "./cityLift";
import { extrudeAlongRoute } from "./extrude";
import { addApron, forkMouths, sharedEnds } from "./forkMouths";
import {
  gravelShoulder, gutterShape, kerbShape, onSide, type Profile, sandShoulder, vergeProfile, walkBesideRows, walkShape,
} from "./profiles";
import type { RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { intersectSpans, subtractSpans } from "./spans";
import { type EdgeCover, grassCover, landBeside, sandCover, snowCover, vergeGroundMix } from "./vergeMix";

export interface CityStreet {
  paving: CityRoadMaterials;
  lift: CityLift;
}

const stepM = 2;

/** Shoulder or kerb, and the verge down to the land. */
export function* roadEdges(section: RoadSection, kit: RoadKit, meshes: SectionMeshes, street: CityStreet | undefined): Steps {
  const { from, to, bridges, tunnels } = section;
  for (const [a, b] of subtractSpans(from, to, [...bridges, ...tunnels, ...sharedEnds(section)])) {
    for (const side of [-1, 1] as const) {
      const mouths = forkMouths(section, a, b, side);
      for (const mouth of mouths) addApron(section, kit, meshes, mouth, side);
      for (const piece of subtractSpans(a, b, mouths, 1e-6)) {
        if (street) addKerb(section, meshes, street, piece, side);
        const land = yield* addVerge(section, kit, meshes, piece, side);
        if (!street) yield* addShoulder(section, kit, meshes, piece, side, land);
        yield;
      }
    }
  }
}

function addKerb(section: RoadSection, meshes: SectionMeshes, { paving, lift }: CityStreet, [a, b]: Span, side: Side): void {
  const { route, start, world: { def } } = section;
  const strip = (from: number, to: number, profile: Profile, repeatM: number, isLifted = true) => {
    const options = { step: stepM, vScale: repeatM, uMeters: repeatM, move: isLifted ? lifted(lift, side) : undefined };
    return extrudeAlongRoute(route, from, to, onSide(profile, side), options, start);
  };
  // The gutter's stones lie across the road.
  const gutter = strip(a, b, gutterShape, 2.4, false);
  const { uv } = gutter.attributes;
  for (let i = 0; i < uv.count; i++) uv.setXY(i, uv.getY(i), uv.getX(i));
  meshes.add(gutter, paving.gutter, false);
  meshes.add(strip(a, b, kerbShape, 1), paving.curb, false);

  const rows = (def.city?.rows ?? []).filter((row) => row.side === side).map((row): Span => [row.from * route.length, row.to * route.length]);
  for (const [from, to] of intersectSpans(a, b, rows)) meshes.add(strip(from, to, walkBesideRows, 1.2), paving.walk, false);
  for (const [from, to] of subtractSpans(a, b, rows, 1e-6)) meshes.add(strip(from, to, walkShape, 1.2), paving.walk, false);
}

/** Gives what covers the land there, for each of its stations. */
function* addVerge(section: RoadSection, kit: RoadKit, meshes: SectionMeshes, [a, b]: Span, side: Side): Steps<GroundMix> {
  const land = yield* landBeside(section, a, b, stepM, side * vergeProfile[3][0]);
  const shape = onSide(vergeProfile, side);
  const verge = extrudeAlongRoute(section.route, a, b, shape, { step: stepM, vScale: 6 }, section.start);
  vergeGroundMix(verge, shape, section, land, edgeCover(section), (besideM) => smoothStep(5.7, 7.8, besideM));
  meshes.add(verge, kit.terrainMat, false);
  return land;
}

function* addShoulder(section: RoadSection, kit: RoadKit, meshes: SectionMeshes, [a, b]: Span, side: Side, land: GroundMix): Steps {
  const { route, start, style } = section;
  const strip = (profile: Profile) => extrudeAlongRoute(route, a, b, profile, { step: stepM, vScale: 3, uMeters: 3 }, start);
  if (style.shoulder === "gravel") {
    const shape = onSide(gravelShoulder, side);
    const gravel = strip(shape);
    addEdgeMix(gravel, shape, land);
    meshes.add(gravel, kit.gravel, false);
    return;
  }
  const shape = onSide(isSnowy(section) ? gravelShoulder : sandShoulder, side);
  const beside = yield* landBeside(section, a, b, stepM, shape[isSnowy(section) ? 0 : 1][0]);
  const ground = strip(shape);
  vergeGroundMix(ground, shape, section, beside, edgeCover(section));
  meshes.add(ground, kit.terrainMat, false);
}

function isSnowy({ style, world: { theme } }: RoadSection): boolean {
  return style.shoulder === "snow" || theme.road.snowEdge === true;
}

function edgeCover(section: RoadSection): EdgeCover {
  return isSnowy(section) ? snowCover : section.style.shoulder === "sand" ? sandCover(section.world.def.seed) : grassCover;
}

/** Tells the gravel what grows into it from the land. */
function addEdgeMix(shoulder: BufferGeometry, profile: Profile, { aMix }: GroundMix): void {
  const { count } = shoulder.attributes.position;
  const outer = new Float32Array(count);
  const mix = new Float32Array(3 * count);
  for (let vertex = 0; vertex < count; vertex++) {
    const station = 4 * Math.floor(vertex / profile.length);
    outer[vertex] = Math.abs(profile[vertex % profile.length][0]) > 4.61 ? 1 : 0;
    mix.set([smoothStep(0.35, 0.65, aMix[station]), smoothStep(0.3, 0.7, aMix[station + 1]), smoothStep(0.4, 0.6, aMix[station + 3])], 3 * vertex);
  }
  shoulder.setAttribute("aEdge", new BufferAttribute(outer, 1)).setAttribute("aEdgeMix", new BufferAttribute(mix, 3));
}
