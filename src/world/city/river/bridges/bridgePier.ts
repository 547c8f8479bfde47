import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import type { GroundPoint } from "../../mesh/atlasMeshBuilder";
import { bridgePalette } from "./bridgePalette";

/** Height above the water up to which waves keep stone dark. */
const splashM = 0.7;
const capM = 0.5;
/** The usual size of a hewn block, and how wide and deep the joints around it are. */
const blockM = { long: 2, high: 0.8, joint: 0.05, deep: 0.04 };

export interface PierOptions {
  /** How far its pointed ends reach beyond `z0` and `z1`. */
  cutwater?: number;
  /** Whether it is built of blocks that one can see. */
  isHewn?: boolean;
}

/** A pier from `z0` to `z1`, pointed at both ends. Water above its foot leaves a dark band. */
export function bridgePier(
  builder: FacetMeshBuilder,
  x: number,
  width: number,
  z0: number,
  z1: number,
  y0: number,
  y1: number,
  water: number,
  colour: number,
  { cutwater = 4, isHewn = false }: PierOptions = {},
): void {
  const outline = (growM: number): GroundPoint[] => {
    const half = width / 2 + growM;
    const [from, to] = [z0 - growM, z1 + growM];
    return [
      [x, from - cutwater],
      [x + half, from],
      [x + half, to],
      [x, to + cutwater],
      [x - half, to],
      [x - half, from],
    ];
  };
  builder.prisma(outline(0), y0, y1, isHewn ? bridgePalette.joint : colour, { ohneUnten: true });
  if (isHewn) addBlocks(builder, outline(blockM.deep), Math.max(y0, water + splashM), y1 - capM, colour);
  if (water > y0) builder.prisma(outline(0.06), y0, water + splashM, bridgePalette.wet, { ohneUnten: true });
  builder.prisma(outline(0.35), y1 - capM, y1, bridgePalette.trim);
}

/** Rows of blocks on all sides of a convex outline, each row begun half a block further on. */
function addBlocks(
  builder: FacetMeshBuilder,
  outline: readonly GroundPoint[],
  y0: number,
  y1: number,
  colour: number,
): void {
  if (y1 - y0 < blockM.high / 2) return;
  const rows = Math.round((y1 - y0) / blockM.high);
  const [middleX, middleZ] = [0, 1].map(
    (axis) => outline.reduce((sum, point) => sum + point[axis], 0) / outline.length,
  );
  outline.forEach(([fromX, fromZ], side) => {
    const [toX, toZ] = outline[(side + 1) % outline.length];
    const longM = Math.hypot(toX - fromX, toZ - fromZ);
    const count = Math.max(1, Math.round(longM / blockM.long));
    const joint = blockM.joint / 2 / longM;
    for (let row = 0; row < rows; row++) {
      const [low, high] = [row, row + 1].map((k) => y0 + ((y1 - y0) * k) / rows);
      for (let k = row % 2 ? -0.5 : 0; k < count; k++) {
        const [a, b] = [Math.max(0, k / count) + joint, Math.min(1, (k + 1) / count) - joint];
        const at = (share: number, y: number) =>
          [fromX + (toX - fromX) * share, y, fromZ + (toZ - fromZ) * share] as const;
        const [foot, top] = [low + blockM.joint / 2, high - blockM.joint / 2];
        builder.flaecheAussen([at(a, foot), at(b, foot), at(b, top), at(a, top)], null, colour, [
          middleX,
          foot,
          middleZ,
        ]);
      }
    }
  });
}
