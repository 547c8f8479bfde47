import { ModernCell } from "../atlas/modernCells";
import { AtlasMeshBuilder, modernCellSpec } from "../mesh/atlasMeshBuilder";
import { paint } from "./surfaces";

const red = 0xc8322a;
const light = 0xe8e8e6;
const dark = 0x3a3f43;

/** A gondola that hangs below the origin, where its grip holds the rope. */
export function buildGondola(isHigh: boolean): AtlasMeshBuilder {
  const builder = new AtlasMeshBuilder(9100, 0);
  if (!isHigh) {
    builder.box(-0.95, -4.6, -0.95, 0.95, -2.7, 0.95, red, paint, { skip: [] });
    builder.beam([0, -2.7, 0], [0, 0, 0], 0.18, 0.18, dark, paint);
    return builder;
  }
  const open = { top: null };
  builder.prism(0, 0, -4.6, -3.85, 0.86, 1.05, 8, red, paint, { ...open, bottom: true });
  builder.prism(
    0,
    0,
    -3.85,
    -2.85,
    1.05,
    1.05,
    8,
    0xffffff,
    modernCellSpec(ModernCell.CURTAIN, 0.8, 1.05, [0, -3.85, 0]),
    open,
  );
  builder.prism(0, 0, -2.85, -2.7, 1.05, 0.97, 8, red, paint, open);
  builder.prism(0, 0, -2.7, -2.35, 0.97, 0.35, 8, light, paint);
  builder.beam([0, -2.35, 0], [0, -0.35, 0], 0.14, 0.14, dark, paint);
  builder.box(-0.35, -0.35, -0.12, 0.35, 0.1, 0.12, dark, paint, { skip: [] });
  return builder;
}
