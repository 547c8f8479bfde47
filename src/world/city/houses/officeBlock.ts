import type { CityBlock } from "../../records";
import { FacadeCell } from "../atlas/facadeCells";
import { pickColor } from "../street/props/furniture";
import { type HouseBuilders, wallTiles } from "./houseParts";

const walls = [0xC4CCD2, 0xD4D7D8, 0xB2BEC6, 0xDEDCD6, 0xA8B0B6];
const groundM = 4.6;
const storeyM = 3.6;
const rimColor = 0xD4D6D8;
const { CURTAIN, OFFICE, ROOFFLAT, STONE } = FacadeCell;

/** Glass or windows in rows over an open ground floor on pillars; high ones are narrower from the third storey on. */
export function buildOfficeBlock({ main, glass }: HouseBuilders, { w, d, h, pick }: CityBlock, y0: number, base: number, random: () => number): void {
  const wall = pickColor(walls, pick);
  const first = base + groundM;
  const storeys = Math.max(3, Math.round((h - groundM) / storeyM));
  const top = first + storeyM * storeys;
  const seed = Math.floor(random() * 97);
  const isGlass = random() < 0.5;
  const hasTower = storeys > 6 && random() < 0.55;
  const podiumTop = hasTower ? first + 3 * storeyM : top;

  glass.box(-w / 2 + 0.4, y0, -d / 2 + 1.6, w / 2 - 0.4, first, d / 2 - 0.4, 0x9FB2BD, { uv: wallTiles(CURTAIN, 2.2, groundM, base, seed), skipDown: true });
  const apart = Math.max(4, w / Math.round(w / 6));
  for (let x = -w / 2 + 0.5; x + 0.6 <= w / 2 - 0.4; x += apart) main.box(x, base, -d / 2 + 0.1, x + 0.6, first, -d / 2 + 0.7, 0xD9DBDC, { skipDown: true });

  const roof = { top: 0x7A7C7E, roof: ROOFFLAT, roofScale: 3 };
  const body = (x0: number, y: number, z0: number, x1: number, yTop: number, z1: number) => {
    if (isGlass) glass.box(x0, y, z0, x1, yTop, z1, 0x8FA6B4, { uv: wallTiles(CURTAIN, 1.8, storeyM, first, seed), ...roof });
    else main.box(x0, y, z0, x1, yTop, z1, wall, { uv: wallTiles(OFFICE, 2.7, storeyM, first, seed), ...roof });
  };
  body(-w / 2, first, -d / 2, w / 2, podiumTop, d / 2);
  main.box(-w / 2 - 0.1, podiumTop, -d / 2 - 0.1, w / 2 + 0.1, podiumTop + 0.9, d / 2 + 0.1, rimColor, { ...roof });
  if (hasTower) {
    const half = w / 2 * (0.55 + 0.2 * random());
    body(-half, podiumTop + 0.9, -d / 2 + 2.5, half, top, d / 2 - 1);
    main.box(-half, top, -d / 2 + 2.5, half, top + 0.9, d / 2 - 1, rimColor, { ...roof });
  }
  main.box(-0.175 * w, top + 0.9, -0.15 * d, 0.125 * w, top + 3.6, 0.15 * d, 0x9A9C9E, { uv: wallTiles(STONE, 1.2, 0.6, 0), skipDown: true });
}
