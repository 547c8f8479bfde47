import { hash3 } from "../../../core/random";
import type { Point } from "../../mesh/polygons";
import { FacadeCell } from "../atlas/facadeCells";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { letterAdvance, strokeLetters, wordWidth } from "../mesh/strokeLetters";
import { hasFineParts, type HousePlot } from "./houseParts";

const food = ["BRAUHAUS", "CAFÉ", "GASTHAUS", "WEINSTUBE", "BISTRO", "PIZZERIA", "EISCAFÉ", "SUPPENBAR", "KAFFEE", "GRILL"];
const shops = ["BÜCHER", "BÄCKEREI", "APOTHEKE", "BLUMEN", "SCHUHE", "OPTIKER", "FRISEUR", "FAHRRÄDER", "KIOSK", "MODE", "TEELADEN", "UHREN", "MUSIK", "SPIELE", "FOTO"];
const boards = [[0x2E4A3C, 0xF2E6C4], [0x7A1F24, 0xF6EFE0], [0x243A5A, 0xF2EFE8], [0x2A2A2C, 0xE8C878], [0xE9E2D0, 0x4A2A1C], [0x5A3A22, 0xF2DFB0]] as const;
const letterM = 0.3;
const barM = 0.055;

const isFood = (cell: FacadeCell): boolean => cell === FacadeCell.GASTRO;
export const isShopFront = (cell: FacadeCell): boolean => isFood(cell) || cell === FacadeCell.SHOP || cell === FacadeCell.SHOP2;

/** What the shop is called, on a board over its window. */
export function addShopSign(to: ColorMeshBuilder, { x0, x1, half, key }: HousePlot, cell: FacadeCell, y: number): void {
  const chance = (n: number) => hash3(key, Math.round(10 * x0), 400 + n);
  const names = isFood(cell) ? food : shops;
  const text = names[Math.floor(chance(1) * names.length)];
  const wide = wordWidth(text) * letterM;
  if (wide + 0.9 > x1 - x0) return;
  const [board, paint] = boards[Math.floor(chance(2) * boards.length)];
  const middle = (x0 + x1) / 2;
  const boardHalf = Math.min((x1 - x0) / 2 - 0.25, wide / 2 + 0.35 + 0.8 * chance(3));
  const front = -half - 0.1;
  to.box(middle - boardHalf, y, front, middle + boardHalf, y + 0.52, -half, board, { skip: ["+z"] });
  if (!hasFineParts()) return;
  for (const [i, letter] of text.split("").entries()) {
    // Who stands before the house reads against its x axis.
    const left = middle + wide / 2 - i * letterAdvance * letterM;
    for (const [ax, ay, bx, by] of strokeLetters[letter]) {
      const [px, py, qx, qy] = [left - ax * letterM, y + 0.1 + ay * letterM, left - bx * letterM, y + 0.1 + by * letterM];
      const length = Math.hypot(qx - px, qy - py);
      const [sx, sy] = [(py - qy) / length * barM / 2, (qx - px) / length * barM / 2];
      const corner = (x: number, height: number): Point => [x, height, front - 0.01];
      to.panel([corner(px + sx, py + sy), corner(px - sx, py - sy), corner(qx - sx, qy - sy), corner(qx + sx, qy + sy)], paint, [0, 0, -1]);
    }
  }
}
