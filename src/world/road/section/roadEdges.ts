import { BufferAttribute, type BufferGeometry } from "three";
import { smoothStep } from "../../../core/easing";
import type { Steps } from "../../../core/steps";
import type { Side, Span } from "../../records";
import type { GroundMix } from "../../terrain/tiles/groundMix";
import type { CityRoadMaterials, RoadKit } from "../roadKit";
import { type CityLift, lifted } from "./cityLift";
import { extrudeAlongRoute } from "./extrude";
import {
  gravelShoulder, gutterShape, kerbShape, onSide, type Profile, sandShoulder, vergeProfile, walkBesideRows, walkShape,
} from "./profiles";
import type { RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { intersectSpans, subtractSpans } from "./spans";
import { grassCover, landBeside, sandCover, snowCover, vergeGroundMix } from "./vergeMix";

export interface CityStreet {
  paving: CityRoadMaterials;
  lift: CityLift;
}

/** Shoulder or kerb, and the verge down to the land. */
export function* roadEdges(section: RoadSection, kit: RoadKit, meshes: SectionMeshes, street: CityStreet | undefined): Steps {
  const { from, to, bridges, tunnels } = section;
  for (const [a, b] of subtractSpans(from, to, [...bridges, ...tunnels])) {
    for (const side of [-1, 1] as const) {
      if (street) cityEdge(section, meshes, street, a, b, side);
      yield* landEdge(section, kit, meshes, a, b, side, street !== undefined);
      yield;
    }
  }
}

function cityEdge(section: RoadSection, meshes: SectionMeshes, { paving, lift }: CityStreet, a: number, b: number, side: Side): void {
  const { route, start, world: { def } } = section;
  const strip = (from: number, to: number, profile: Profile, repeatM: number, isLifted = true) => {
    const options = { step: 2, vScale: repeatM, uMeters: repeatM, move: isLifted ? lifted(lift, side) : undefined };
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

function* landEdge(section: RoadSection, kit: RoadKit, meshes: SectionMeshes, a: number, b: number, side: Side, isCity: boolean): Steps {
  const { route, start, style, world: { theme, def } } = section;
  const step = 2;
  const strip = (profile: Profile, vScale: number, uMeters?: number) => extrudeAlongRoute(route, a, b, profile, { step, vScale, uMeters }, start);
  const isSnowy = style.shoulder === "snow" || theme.road.snowEdge === true;
  const edge = isSnowy ? snowCover : style.shoulder === "sand" ? sandCover(def.seed) : grassCover;
  const verge = onSide(vergeProfile, side);
  const land = yield* landBeside(section, a, b, step, side * vergeProfile[3][0]);

  if (style.shoulder === "gravel") {
    const shape = onSide(gravelShoulder, side);
    const shoulder = strip(shape, 3, 3);
    addEdgeMix(shoulder, shape, land);
    meshes.add(shoulder, kit.gravel, false);
  } else if (!isCity) {
    const shape = onSide(isSnowy ? gravelShoulder : sandShoulder, side);
    const shoulder = strip(shape, 3, 3);
    vergeGroundMix(shoulder, shape, section, yield* landBeside(section, a, b, step, shape[isSnowy ? 0 : 1][0]), edge);
    meshes.add(shoulder, kit.terrainMat, false);
  }
  const ground = strip(verge, 6);
  vergeGroundMix(ground, verge, section, land, edge, (besideM) => smoothStep(5.7, 7.8, besideM));
  meshes.add(ground, kit.terrainMat, false);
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
