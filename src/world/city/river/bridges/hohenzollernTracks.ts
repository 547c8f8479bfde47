import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { trackOffsets } from "../../sites/railway";
import { bridgePalette } from "./bridgePalette";
import { type HohenzollernLength, outerPlanes, trussPlanes } from "./hohenzollernLayout";

const { truss, trackBed, rail, railTop, wire } = bridgePalette;
/** Metres from one sleeper to the next. The ballast's picture is as wide, and holds one. */
export const sleeperM = 0.65;
export const bedHalfM = 1.5;
/** Colour of the ballast's picture from afar. */
const ballastColour = 0x746c64;
/** Distance of both rails from the middle of their track. */
export const gaugeHalfM = 0.7175;
export const wireM = 5.6;

/** Six tracks, two between each pair of trusses. */
export function addTracks(
  deck: FacetMeshBuilder,
  ballast: FacetMeshBuilder,
  steel: FacetMeshBuilder,
  { start, end }: HohenzollernLength,
  isDetailed: boolean,
): void {
  const [from, to] = [start + 0.5, end - 0.5];
  for (let bay = 1; bay < trussPlanes.length; bay++) {
    deck.box(from, -0.5, trussPlanes[bay - 1] + 0.4, to, -0.12, trussPlanes[bay] - 0.4, trackBed, { ohneUnten: true });
  }
  const repeats = (to - from) / sleeperM;
  for (const z of trackOffsets) {
    const [near, far] = [z - bedHalfM, z + bedHalfM];
    ballast.flaeche(
      [
        [from, -0.1, far],
        [to, -0.1, far],
        [to, -0.1, near],
        [from, -0.1, near],
      ],
      isDetailed ? 0xffffff : ballastColour,
      [
        [0, 1],
        [repeats, 1],
        [repeats, 0],
        [0, 0],
      ],
    );
    if (!isDetailed) continue;
    for (const side of [-gaugeHalfM, gaugeHalfM])
      steel.balken([from, 0, z + side], [to, 0, z + side], 0.08, 0.16, rail, { top: railTop });
  }
}

/** Contact wires, and what holds them. */
export function addCatenary(fine: FacetMeshBuilder, { start, end, arches }: HohenzollernLength): void {
  const [near, far] = outerPlanes;
  for (const z of trackOffsets) fine.balken([start + 0.5, wireM, z], [end - 0.5, wireM, z], 0.04, 0.04, wire);
  for (const [from, to] of arches) {
    for (const x of [0.3, 0.5, 0.7].map((share) => from + (to - from) * share)) {
      fine.balken([x, 6.9, near], [x, 6.9, far], 0.18, 0.22, truss, { ohneEnden: true });
      for (const z of trackOffsets) fine.balken([x, wireM, z], [x, 6.85, z], 0.05, 0.05, wire, { ohneEnden: true });
    }
  }
  const abutmentM = arches[0][0] - start;
  if (abutmentM < 4) return;
  for (const x of [start + abutmentM / 2, end - abutmentM / 2]) {
    for (const z of outerPlanes) fine.balken([x, -0.1, z], [x, 7.3, z], 0.3, 0.3, truss);
    fine.balken([x, 7, near], [x, 7, far], 0.2, 0.25, truss, { ohneEnden: true });
  }
}
