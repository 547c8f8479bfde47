import { BoxGeometry, type BufferGeometry } from "three";
import { isRiverBridge } from "../../city/sites/riverBridges";
import { ontoLandM, partedSpan } from "../../city/sites/severinBridge";
import type { Span } from "../../records";
import { isStoneBridge } from "../../scenery/landmarks/siting/roadStructures";
import type { RoadKit } from "../roadKit";
import { intersectSpans, subtractSpans } from "../../routes/spans";
import { extrudeAlongRoute } from "./extrude";
import { bridgeDeck, bridgeEdge, bridgeParapet, mergingEdge, onSide, type Profile } from "./profiles";
import { isInSection, type RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { standMatrix } from "./stands";

const deckM = 1.3;
const stoneRepeatM = 2.4;
/** Half the width of the opening into a refuge over a pier, and the thickness of the posts on both sides of it. */
const refugeM = 0.94;
const postM = 0.36;

/**
 * Adds decks, parapets and piers of the section's share of its bridges. The piers of stone bridges and of a city's
 * great ones are built with those landmarks. On stone bridges, there is a refuge over each pier.
 */
export function addBridges(section: RoadSection, kit: RoadKit, meshes: SectionMeshes): void {
  const { world, route, start, from, to, isCity } = section;
  for (const [b0, b1] of section.bridges) {
    const piers = isRiverBridge(world, [b0, b1]) ? [] : pierPlaces(b0, b1);
    const refuges = isStoneBridge(world, [b0, b1]) ? piers.map((d): Span => [d - refugeM, d + refugeM]) : [];
    const a = Math.max(from, b0 - 2);
    const b = Math.min(to, b1 + 2);
    if (b - a > 0.5) {
      const parted = partedSpan(world, [b0, b1]);
      const edged = parted ? intersectSpans(a, b, [parted]) : [[a, b] as const];
      const strip = ([from, to]: Span, profile: Profile) =>
        extrudeAlongRoute(route, from, to, profile, { step: 2, vScale: 6, uMeters: 6 }, start);
      for (const span of edged)
        for (const profile of [bridgeDeck, bridgeEdge, onSide(bridgeEdge, -1)])
          meshes.add(strip(span, profile), kit.concrete);
      // Where carriageways beside the road merge with it, they hide its deck: only a low edge is drawn.
      const merging = parted
        ? subtractSpans(Math.max(from, b0 - ontoLandM), Math.min(to, b1 + ontoLandM), [parted])
        : [];
      for (const span of merging)
        for (const side of [-1, 1] as const) meshes.add(strip(span, onSide(mergingEdge, side)), kit.darkMat, false);
      const parapet = bridgeParapet(isCity ? 0.4 : 0.95);
      const options = { step: 2, vScale: stoneRepeatM, uMeters: stoneRepeatM, alongU: true };
      const material = parted ? kit.concrete : kit.stoneMat;
      for (const [from, to] of edged.flatMap(([from, to]) => subtractSpans(from, to, refuges, 0.1))) {
        for (const side of [-1, 1] as const)
          meshes.add(extrudeAlongRoute(route, from, to, onSide(parapet, side), options, start), material);
      }
      for (const d of (parted ?? []).filter((at) => isInSection(section, at))) {
        for (const side of [-1, 1])
          meshes.add(
            stoneBox(0.44, 0.5, 0.5).applyMatrix4(
              standMatrix(route, start, { d, lat: side * 5.65, h: 0.18, turnRad: 0 }),
            ),
            kit.concrete,
          );
      }
    }
    if (refuges.length > 0) {
      for (const d of refuges
        .flatMap(([from, to]) => [from - postM / 2, to + postM / 2])
        .filter((at) => isInSection(section, at))) {
        for (const side of [-1, 1])
          meshes.add(
            stoneBox(0.7, 1.25, postM).applyMatrix4(
              standMatrix(route, start, { d, lat: side * 5.77, h: 0.42, turnRad: 0 }),
            ),
            kit.stoneMat,
          );
      }
      continue;
    }
    for (const d of piers) {
      if (!isInSection(section, d)) continue;
      const { x, z, alt } = route.pointAt(d);
      // Piers reach 2 m into the ground.
      const height = alt - deckM - world.grid.heightAt(x, z) + 2;
      if (height < 1) continue;
      const pier = stoneBox(11, height, 2.2).applyMatrix4(
        standMatrix(route, start, { d, lat: 0, h: -deckM - height / 2, turnRad: 0 }),
      );
      meshes.add(pier, kit.stoneMat);
    }
  }
}

export function pierPlaces(from: number, to: number): number[] {
  const piers = Math.max(1, Math.round((to - from) / 22));
  return Array.from({ length: piers }, (_, k) => from + ((to - from) * (k + 1)) / (piers + 1));
}

/** Makes a box with stones of the same size on every side. */
function stoneBox(width: number, height: number, depth: number): BufferGeometry {
  const box = new BoxGeometry(width, height, depth);
  const { uv } = box.attributes;
  const sides = [
    [depth, height],
    [depth, height],
    [width, depth],
    [width, depth],
    [width, height],
    [width, height],
  ];
  for (let i = 0; i < uv.count; i++) {
    const [u, v] = sides[Math.floor(i / 4)];
    uv.setXY(i, (uv.getX(i) * u) / stoneRepeatM, (uv.getY(i) * v) / stoneRepeatM);
  }
  return box;
}
