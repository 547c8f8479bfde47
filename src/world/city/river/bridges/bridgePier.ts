import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import type { GroundPoint } from "../../mesh/atlasMeshBuilder";
import { bridgePalette } from "./bridgePalette";

/** So far above the water, waves keep stone dark. */
const splashM = 0.7;
const capM = 0.5;

/** A pier from `z0` to `z1`, pointed at both ends. Water above its foot leaves a dark band. */
export function bridgePier(
  builder: FacetMeshBuilder, x: number, width: number, z0: number, z1: number, y0: number, y1: number, water: number, colour: number, cutwater = 4,
): void {
  const outline = (growM: number): GroundPoint[] => {
    const half = width / 2 + growM;
    const [from, to] = [z0 - growM, z1 + growM];
    return [[x, from - cutwater], [x + half, from], [x + half, to], [x, to + cutwater], [x - half, to], [x - half, from]];
  };
  builder.prisma(outline(0), y0, y1, colour, { ohneUnten: true });
  if (water > y0) builder.prisma(outline(0.06), y0, water + splashM, bridgePalette.wet, { ohneUnten: true });
  builder.prisma(outline(0.35), y1 - capM, y1, bridgePalette.trim);
}
