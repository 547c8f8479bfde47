import { balconyRows, FacadeCell } from "../atlas/facadeCells";
import { pickColor } from "../street/props/furniture";
import { buildGroundFloor } from "./groundFloor";
import {
  addBand,
  addStoreys,
  darkenColor,
  type HouseBuilders,
  type HousePlot,
  trimShade,
  wallTiles,
  withoutTop,
} from "./houseParts";
import { addShopAwning } from "./shopAwning";
import { furnishStreetLevel } from "./streetLevel";

const walls = [0xeeece6, 0xdcd8ce, 0xcbc7bf, 0xe6dac2, 0xbdb8ae, 0xddcdad, 0xadb8bc, 0xd3aa8e, 0xa5aea4, 0xe9e1cf];
const parapets = [0xe8e6e0, 0x8fa8b8, 0xc8b28a, 0x6f8a6a, 0xd0d4d6];
const groundM = 3.6;
const storeyM = 2.95;
const roofTop = 0x77756f;
const { SHOP, SHOP2, DOOR, NK_WIN, NK_WIN2, ROOFFLAT } = FacadeCell;

/**
 * Builds a plain house with a flat roof. Some have rows of balconies, which begin two storeys above the ground floor.
 */
export function buildPostwarHouse(to: HouseBuilders, plot: HousePlot, random: () => number): void {
  const { x0, x1, half, height, base } = plot;
  const { main, detail } = to;
  const width = x1 - x0;
  const wall = pickColor(walls, random());
  const seed = Math.floor(random() * 97);
  const storeys = Math.max(2, Math.round((height - groundM) / storeyM));
  const first = base + groundM;
  const top = first + storeyM * storeys;
  const hasBands = random() < 0.5;
  const isShop = random() < 0.75;
  const ground = isShop ? (random() < 0.5 ? SHOP : SHOP2) : DOOR;
  const floor = buildGroundFloor(main, plot, {
    cell: ground,
    window: NK_WIN,
    wall: isShop ? 0xd6d4ce : wall,
    highM: groundM,
    wideM: 3.4,
    seed,
  });
  const upper = wallTiles(hasBands ? NK_WIN2 : NK_WIN, 2.6, storeyM, first, seed);
  const front = hasBands ? { ...upper, y0: first - storeyM * storeys * balconyRows } : undefined;
  addStoreys(main, plot, first, top, wall, upper, { top: roofTop, roof: ROOFFLAT, roofScale: 3 }, front);
  main.box(x0 - 0.05, top, -half - 0.3, x1 + 0.05, top + 0.28, half + 0.2, 0xdedcd6);

  if (width > 7 && random() < 0.45) {
    const setBack = { uv: wallTiles(NK_WIN2, 2.6, 2.72, top + 0.28, seed), top: roofTop, skipDown: true };
    main.box(x0 + 0.8, top + 0.28, -half + 2.2, x1 - 0.8, top + 3, half - 1.2, trimShade(wall, 0.3), setBack);
  }
  if (hasBands) {
    const parapet = pickColor(parapets, random());
    const sides = darkenColor(parapet, 0.15);
    const axes = Math.max(1, Math.round(width / 2.6));
    const wide = Math.min((0.9 * width) / axes, 2.5);
    for (let storey = 1; storey < storeys; storey++) {
      const y = first + storeyM * storey;
      for (let axis = 0; axis < axes; axis++) {
        const left = x0 + (width * (axis + 0.5)) / axes - wide / 2;
        const front = -half - 1.15;
        detail.box(left, y - 0.18, front, left + wide, y, -half, 0xd2d0ca, { skip: withoutTop(detail, "+z") });
        if (detail.isPlain) {
          // In low graphics, the parapet is a single box. From below, it looks the same.
          detail.box(left, y, front, left + wide, y + 1, -half, parapet, { skip: ["-y", "+y", "+z"] });
          continue;
        }
        detail.box(left, y, front, left + wide, y + 1, front + 0.06, parapet, { skip: ["-y"] });
        for (const x of [left, left + wide - 0.05])
          detail.box(x, y, front + 0.06, x + 0.05, y + 1, -half, sides, { skip: ["-y", "+z", "-z"] });
      }
    }
  }
  const hasAwning = isShop && random() < 0.35;
  if (hasAwning) addShopAwning(to, plot, base + 3.2, 1.3, random);
  furnishStreetLevel(detail, plot, floor, { signY: base + 2.85, trim: 0xcfcdc6, hasAwning });
  addBand(detail, plot, first - 0.1, 0.2, 0.5, 0xcfcdc6);
}
