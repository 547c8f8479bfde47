import type { Point } from "../../mesh/polygons";
import { FacadeCell, groundRow } from "../atlas/facadeCells";
import { ShopGoods } from "../atlas/shopGoods";
import { type ShopWord, wordPlace } from "../atlas/shopWords";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { barCorners, strokeLetters, wordLetters, wordWidth } from "../mesh/strokeLetters";
import { type HousePlot, plotChance } from "./houseParts";

const { PAINTED, BREAD, CLOTHES, FLOWERS, JARS, TABLES } = ShopGoods;
type Trade = readonly [name: ShopWord, goods: ShopGoods];

const food: readonly Trade[] = [
  ["BRAUHAUS", TABLES],
  ["CAFÉ", BREAD],
  ["GASTHAUS", TABLES],
  ["WEINSTUBE", JARS],
  ["BISTRO", TABLES],
  ["PIZZERIA", TABLES],
  ["EISCAFÉ", BREAD],
  ["SUPPENBAR", TABLES],
  ["KAFFEE", BREAD],
  ["GRILL", TABLES],
  ["FEINKOST", JARS],
  ["WEINE", JARS],
];
const wide: readonly Trade[] = [
  ["MODE", CLOTHES],
  ["BLUMEN", FLOWERS],
  ["BÄCKEREI", BREAD],
  ["MÄNTEL", CLOTHES],
  ["FEINKOST", JARS],
  ["WEINE", JARS],
  ["DROGERIE", JARS],
];
/**
 * Trades of shops with shelves. Where goods are `PAINTED`, the shop's own tile shows shelves full of books and boxes.
 */
const withShelves: readonly Trade[] = [
  ["BÜCHER", PAINTED],
  ["APOTHEKE", JARS],
  ["BÄCKEREI", BREAD],
  ["TEELADEN", JARS],
  ["MUSIK", PAINTED],
  ["BLUMEN", FLOWERS],
  ["KIOSK", JARS],
  ["SPIELE", PAINTED],
  ["GEWÜRZE", JARS],
];
export const letterM = 0.3;
const barM = 0.055;

export const isShopFront = (cell: FacadeCell): boolean =>
  cell === FacadeCell.GASTRO || cell === FacadeCell.SHOP || cell === FacadeCell.SHOP2;

/**
 * Metres along the street after which shops sell other goods. No house is narrower, so that the next shop sells
 * something else. Only pubs stand side by side.
 */
const turnM = 5.5;
const turns: readonly (readonly ShopGoods[])[] = [[BREAD], [CLOTHES, PAINTED, TABLES], [JARS], [FLOWERS, TABLES]];

function tradeOf(plot: HousePlot, cell: FacadeCell): Trade {
  const trades = cell === FacadeCell.GASTRO ? food : cell === FacadeCell.SHOP ? wide : withShelves;
  const alongM = plot.key + (plot.side * (plot.x0 + plot.x1)) / 2;
  // Shops across the street are at another turn, and sell something else.
  const goods = turns[(Math.floor(alongM / turnM) + turns.length + plot.side) % turns.length];
  const fitting = trades.filter(([, sold]) => goods.includes(sold));
  return fitting[Math.floor(plotChance(plot, 1) * fitting.length)];
}

/**
 * Row of tiles at which a ground floor begins. From the rows of shops, the shader reads what is for sale, and in which
 * light.
 */
export const shopRow = (plot: HousePlot, cell: FacadeCell): number =>
  isShopFront(cell) ? tradeOf(plot, cell)[1] + 8 * Math.floor(6 * plotChance(plot, 4)) : groundRow;

export const shopName = (plot: HousePlot, cell: FacadeCell): ShopWord => tradeOf(plot, cell)[0];

/** Adds a board with a name around `x`, before a wall at `z`. */
export function addBoard(
  to: ColorMeshBuilder,
  text: ShopWord,
  x: number,
  half: number,
  y: number,
  z: number,
  board: number,
  paint: number,
): void {
  const front = z - 0.1;
  const isLow = to.isPlain;
  // Painted words are always light: a light board takes the dark colour of its letters instead.
  const ground = isLow && board >= 0x800000 ? paint : board;
  to.box(x - half, y, front, x + half, y + 0.52, z, ground, { skip: isLow ? ["+z", "+y"] : ["+z"] });
  const corner = (across: number, up: number): Point => [across, up, front - 0.01];
  // Who stands before the house reads against its x axis.
  const left = x + (wordWidth(text) * letterM) / 2;
  if (isLow) {
    const { u, v, wide, high, letterUp } = wordPlace(text);
    const tileM = letterM / letterUp;
    const [x1, x0, y0, y1] = [x + (wide * tileM) / 2, x - (wide * tileM) / 2, y + 0.08, y + 0.08 + high * tileM];
    to.panel([corner(x0, y0), corner(x1, y0), corner(x1, y1), corner(x0, y1)], ground, [0, 0, -1], {
      uv: { cell: FacadeCell.PLAIN, su: tileM, sv: tileM, y0: y0 - v * tileM, seed: u, fit: false },
    });
    return;
  }
  for (const [letter, at] of wordLetters(text)) {
    for (const stroke of strokeLetters[letter]) {
      to.panel(
        barCorners(stroke, barM / letterM).map(([across, up]) =>
          corner(left - (at + across) * letterM, y + 0.1 + up * letterM),
        ),
        paint,
        [0, 0, -1],
      );
    }
  }
}
