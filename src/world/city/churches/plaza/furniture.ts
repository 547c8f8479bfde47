import { ModernCell } from "../../atlas/modernCells";
import { type AtlasMeshBuilder, modernCellSpec } from "../../mesh/atlasMeshBuilder";

const paint = modernCellSpec(ModernCell.WEISS, 1);
const [wood, darkSteel] = [0x7D5B3D, 0x3A3F43];

/** In a frame of its own: whoever sits on it looks towards -z. */
export function plazaBench(b: AtlasMeshBuilder): void {
  b.box(-0.9, 0.42, -0.22, 0.9, 0.48, 0.22, wood, paint);
  b.box(-0.9, 0.5, 0.18, 0.9, 0.86, 0.24, wood, paint);
  for (const x of [-0.75, 0.75]) b.box(x - 0.04, 0, -0.2, x + 0.04, 0.42, 0.22, darkSteel, paint, { skip: ["-y", "+y"] });
}

export function plazaBollard(b: AtlasMeshBuilder, along: number, across: number): void {
  b.prism(along, across, 0, 0.85, 0.11, 0.1, 6, 0x4A4F53, paint, { topColor: 0xB8BCBF });
}
