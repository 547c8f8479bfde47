import { normalsFromHeight } from "../../files/bakes/normalMap";
import { Painting } from "../../files/bakes/painting";
import { bakeCells, type BakedCells, cellPx, type PaintCell, toByte } from "./bakeCells";
import { FacadeCell } from "./facadeCells";
import { ashlar, bricks, cobbles, grass, roofTiles, slabs, slates } from "./facadeGround";
import { restaurant, shop, shopWithShelves } from "./facadeShops";
import { type FacadePainter, latticeHash, pane, plaster, tinted } from "./facadeTexel";
import {
  balcony,
  craneHouse,
  curtainWall,
  frontDoor,
  lancet,
  office,
  oldGroundFloor,
  oldWindow,
  oldWindowWithKeystone,
  oldWindowWithShutters,
  plainWindow,
  statelyGroundFloor,
  statelyWindow,
  statelyWindowWithApron,
  statelyWindowWithGable,
} from "./facadeWalls";
import { goodsFrom, paintGoods } from "./shopGoods";
import { paintWord, wordsTo } from "./shopWords";

export const facadeCellPainters: Readonly<Record<FacadeCell, FacadePainter>> = {
  // Plain faces only read the middle of this cell. Its lower part shows the names on shop signs, its upper part the
  // goods in shop windows.
  [FacadeCell.PLAIN]: (u, v, n) => (v < wordsTo ? paintWord(u, v) : v >= goodsFrom ? paintGoods(u, v, n) : tinted(255)),
  [FacadeCell.PUTZ]: (_u, _v, n) => plaster(1, 1.5 * n),
  [FacadeCell.ALT_WIN]: oldWindow,
  [FacadeCell.ALT_GROUND]: oldGroundFloor,
  [FacadeCell.GZ_WIN]: statelyWindow,
  [FacadeCell.GZ_WIN2]: statelyWindowWithGable,
  [FacadeCell.NK_WIN]: plainWindow,
  [FacadeCell.SHOP]: shop,
  [FacadeCell.DOOR]: frontDoor,
  [FacadeCell.OFFICE]: office,
  [FacadeCell.CURTAIN]: curtainWall,
  [FacadeCell.KRAN]: craneHouse,
  [FacadeCell.TILE]: roofTiles,
  [FacadeCell.SLATE]: slates,
  [FacadeCell.SLABS]: slabs,
  [FacadeCell.COBBLE]: cobbles,
  [FacadeCell.STONE]: ashlar,
  [FacadeCell.BRICK]: bricks,
  [FacadeCell.GZ_GROUND]: statelyGroundFloor,
  [FacadeCell.ROOFFLAT]: (_u, _v, n) => plaster(0.92, 2.5 * n),
  [FacadeCell.GRASS]: grass,
  [FacadeCell.GLASS]: (_u, v, n) => pane(0.15 + 0.8 * v, n),
  [FacadeCell.NK_WIN2]: balcony,
  [FacadeCell.ALT_WIN2]: oldWindowWithShutters,
  [FacadeCell.GOTHIC]: lancet,
  [FacadeCell.GASTRO]: restaurant,
  [FacadeCell.SHOP2]: shopWithShelves,
  [FacadeCell.ALT_WIN3]: oldWindowWithKeystone,
  [FacadeCell.GZ_WIN3]: statelyWindowWithApron,
};

const cells = Object.values(facadeCellPainters).map(
  (paint): PaintCell =>
    (u, v, x, y) =>
      paint(u, v, (latticeHash(x, y, 1) - 0.5) * 7),
);
const reliefStrength = 2.4;

/**
 * Pictures of all facade cells. Channels of the mask: slope to the right and upwards, height within the window's pane,
 * and share of glass.
 */
export const facadePictures = new Painting<BakedCells>("facades", function* () {
  const { colours, masks } = yield* bakeCells(cells, 3);
  const texels = (cellPx / 2) ** 2;
  const bytes = new Uint8Array(4 * cells.length * texels);
  for (let from = 0; from < cells.length * texels; from += texels) {
    const height = Float32Array.from({ length: texels }, (_, k) => masks[3 * (from + k) + 1]);
    bytes.set(yield* normalsFromHeight(height, cellPx / 2, reliefStrength), 4 * from);
    for (let k = from; k < from + texels; k++) {
      bytes[4 * k + 2] = toByte(masks[3 * k + 2]);
      bytes[4 * k + 3] = toByte(masks[3 * k]);
    }
    yield;
  }
  return { colours, masks: bytes };
});
