import { type StoneCell, stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint } from "../../../scenery/stone/stoneMeshBuilder";
import { type ChurchContext, plain, slateColour } from "./churchContext";

const slates = stoneCellSpec("SLATE", 2.5);
const galleryM = 2.4;

/**
 * A tower with eight sides. Its windows stand in the topmost storey, below a gallery if it has one. `r` reaches to its
 * corners.
 */
export function octagonTower(
  { b, hi, wall, trim }: ChurchContext,
  [x, z]: GroundPoint,
  r: number,
  y0: number,
  y1: number,
  top: number,
  cell: StoneCell,
  hasGallery = false,
): void {
  const own = b.varyColor(wall, 0.03);
  const e = 2 * r * Math.sin(Math.PI / 8);
  const gallery = y1 - (hasGallery ? galleryM : 0);
  const windows = gallery - Math.min(gallery - y0, Math.max(6, 1.9 * e));
  const storey = (low: number, high: number, surface: StoneCell, fitV = 1) => {
    b.prism(x, z, low, high, r, r, 8, own, stoneCellSpec(surface, 1), { fitV, top: null, vary: 0 });
  };
  const ledge = (low: number, high: number, out: number) => {
    b.prism(x, z, low, high, r + out, r + out, 8, trim, plain, { base: true, vary: 0 });
  };

  if (windows - y0 > 1) {
    storey(y0, windows, "ROMBAND", Math.max(1, Math.round((windows - y0) / 7)));
    if (hi) ledge(windows - 0.35, windows, 0.25);
  }
  storey(windows, gallery, cell);
  if (hasGallery) storey(gallery, y1, "ZWERG");
  if (hi) ledge(y1 - 0.4, y1, 0.35);
  b.prism(x, z, y1, top, r + 0.3, 0, 8, slateColour, slates);
}
