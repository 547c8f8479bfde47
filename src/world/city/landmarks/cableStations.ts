import type { Point } from "../../mesh/polygons";
import { ModernCell } from "../atlas/modernCells";
import { type AtlasMeshBuilder, modernCellSpec } from "../mesh/atlasMeshBuilder";
import { cablePaving } from "../sites/sightPaving";
import { apron } from "./apron";
import { ceilingLight, warningLight } from "./landmarkLights";
import { paint, panels } from "./surfaces";

const steel = 0xd9dcdd;
const grey = 0xc5c9cc;
const wheel = 0x5a6268;

const [pylonTopM, legSplayM] = [49, 8.4];

/** A glass hall around one end of the line. `outward` is the direction along x that leads away from the line. */
export function cableStation(
  builder: AtlasMeshBuilder,
  x: number,
  floorY: number,
  outward: 1 | -1,
  isHigh: boolean,
): void {
  builder.frame(x, floorY, 0);
  apron(builder, cablePaving);
  const hall = modernCellSpec(ModernCell.CURTAIN, 1.5, 6);
  builder.box(-10, 0, -10, 10, 6, 10, 0xffffff, hall, { top: panels, topColor: 0xb7bbbd });
  builder.box(-12, 16, -11.5, 12, 17.2, 11.5, grey, panels, {
    skip: [],
    top: modernCellSpec(ModernCell.BLECH, 3),
    topColor: 0x8b9094,
  });
  builder.prism(0, 0, 13.7, 14.3, 3.4, 3.4, isHigh ? 20 : 8, wheel, paint, { bottom: true });
  for (const cx of [-9, 9])
    for (const cz of [-9, 9])
      builder.box(cx - 0.35, 6, cz - 0.35, cx + 0.35, 16, cz + 0.35, steel, paint, { skip: ["-y", "+y"] });
  const wallX = 9.6 * outward;
  builder.box(wallX - 0.2, 6, -10, wallX + 0.2, 16, 10, grey, panels, { skip: ["-y", "+y"] });
  if (isHigh) {
    for (const z of [-6, 0, 6]) ceilingLight(builder, 0, 16, z, 8, 0.6);
    builder.box(-5, 4.2, 10, 5, 4.5, 14, grey, panels, { skip: [] });
    builder.prism(0, 0, 14.3, 15.6, 1.1, 0.9, 12, wheel, paint);
  }
  builder.frame();
}

/** Four legs that lean together, and saddles that carry the ropes over them. */
export function cablePylon(builder: AtlasMeshBuilder, x: number, isHigh: boolean): void {
  builder.frame(x, 0, 0);
  const leg = (along: number, across: number, share: number): Point => [
    along * (9 - legSplayM * share),
    pylonTopM * share,
    across * (7.5 - 3.3 * share),
  ];
  const ends = [-1, 1];
  const widthM = isHigh ? 1.1 : 1.6;
  for (const along of ends)
    for (const across of ends)
      builder.beam(leg(along, across, 0), leg(along, across, 1), widthM, widthM, steel, paint, true);
  for (const share of isHigh ? [0.35, 0.7] : [0.6]) {
    for (const along of ends) builder.beam(leg(along, -1, share), leg(along, 1, share), 0.6, 0.6, steel, paint);
  }
  builder.box(-2.5, 48.6, -5, 2.5, 49.6, 5, steel, panels, { skip: [] });
  for (const z of [-3, 3]) builder.box(-2.2, 49.6, z - 0.35, 2.2, 50.3, z + 0.35, wheel, paint);
  warningLight(builder, 0, 49.95, 0, 0.35);
  if (isHigh) {
    for (const across of ends) {
      for (const share of [0.25, 0.5, 0.75]) {
        builder.beam(leg(-1, across, share), leg(1, across, share), 0.4, 0.4, steel, paint);
        builder.beam(leg(-1, across, share - 0.25), leg(1, across, share), 0.3, 0.3, steel, paint);
      }
      for (const along of ends) {
        const [footX, , footZ] = leg(along, across, 0);
        builder.box(
          footX - 1.4,
          -0.4,
          footZ - 1.4,
          footX + 1.4,
          0.8,
          footZ + 1.4,
          0xb9b6ae,
          modernCellSpec(ModernCell.BETON, 3),
        );
      }
    }
  }
  builder.frame();
}
