import type { Point } from "../../mesh/polygons";
import type { CityBlock } from "../../records";
import { FacadeCell } from "../atlas/facadeCells";
import type { ShopWord } from "../atlas/shopWords";
import { pickColor } from "../street/props/furniture";
import { type HouseBuilders, wallTiles } from "./houseParts";
import { addBoard } from "./shopSign";

const walls = [0xc4ccd2, 0xd4d7d8, 0xb2bec6, 0xdedcd6, 0xa8b0b6];
const groundM = 4.6;
const storeyM = 3.6;
const rimColor = 0xd4d6d8;
const frameColor = 0x34383c;
const offices: readonly ShopWord[] = ["KONTOR", "ATRIUM", "FORUM"];
const { CURTAIN, OFFICE, ROOFFLAT, SHOP, STONE } = FacadeCell;

/**
 * Builds an office block: glass or windows in rows over an open ground floor on pillars. Some high ones are narrower
 * above the third storey.
 */
export function buildOfficeBlock(
  to: HouseBuilders,
  { w, d, h, pick }: CityBlock,
  y0: number,
  base: number,
  random: () => number,
): void {
  const { main, glass } = to;
  const wall = pickColor(walls, pick);
  const first = base + groundM;
  const storeys = Math.max(3, Math.round((h - groundM) / storeyM));
  const top = first + storeyM * storeys;
  const seed = Math.floor(random() * 97);
  const isGlass = random() < 0.5;
  const hasTower = storeys > 6 && random() < 0.55;
  const podiumTop = hasTower ? first + 3 * storeyM : top;

  glass.box(-w / 2 + 0.4, y0, -d / 2 + 1.6, w / 2 - 0.4, first, d / 2 - 0.4, 0x9fb2bd, {
    uv: wallTiles(CURTAIN, 2.2, groundM, base, seed),
    skipDown: true,
  });
  const apart = Math.max(4, w / Math.round(w / 6));
  for (let x = -w / 2 + 0.5; x + 0.6 <= w / 2 - 0.4; x += apart)
    main.box(x, base, -d / 2 + 0.1, x + 0.6, first, -d / 2 + 0.7, 0xd9dbdc, { skip: ["+y", "-y"] });

  const middle = -w / 2 + 0.8 + apart * (Math.floor((w - 1.5) / apart / 2) + 0.5);
  addEntrance(to, { x: middle, w, front: -d / 2, base, name: offices[Math.floor(pick * 31) % offices.length] });

  const roof = { top: 0x7a7c7e, roof: ROOFFLAT, roofScale: 3 };
  const body = (x0: number, y: number, z0: number, x1: number, yTop: number, z1: number) => {
    if (isGlass)
      glass.box(x0, y, z0, x1, yTop, z1, 0x8fa6b4, { uv: wallTiles(CURTAIN, 1.8, storeyM, first, seed), ...roof });
    else main.box(x0, y, z0, x1, yTop, z1, wall, { uv: wallTiles(OFFICE, 2.7, storeyM, first, seed), ...roof });
  };
  body(-w / 2, first, -d / 2, w / 2, podiumTop, d / 2);
  main.box(-w / 2 - 0.1, podiumTop, -d / 2 - 0.1, w / 2 + 0.1, podiumTop + 0.9, d / 2 + 0.1, rimColor, { ...roof });
  if (hasTower) {
    const half = (w / 2) * (0.55 + 0.2 * random());
    body(-half, podiumTop + 0.9, -d / 2 + 2.5, half, top, d / 2 - 1);
    main.box(-half, top, -d / 2 + 2.5, half, top + 0.9, d / 2 - 1, rimColor, { ...roof });
  }
  main.box(-0.175 * w, top + 0.9, -0.15 * d, 0.125 * w, top + 3.6, 0.15 * d, 0x9a9c9e, {
    uv: wallTiles(STONE, 1.2, 0.6, 0),
    skipDown: true,
  });
}

/**
 * Adds glass doors to a lit lobby, and a canopy with the building's name over the way in between two pillars. One sees
 * into the lobby from the street's corners, too.
 */
function addEntrance(
  { main, detail }: HouseBuilders,
  { x, w, front, base, name }: Record<"x" | "w" | "front" | "base", number> & { name: ShopWord },
): void {
  const z = front + 1.5;
  const [half, high] = [1.6, 3.3];
  const lobby = (x0: number, z0: number, x1: number, z1: number, normal: Point) => {
    const uv = wallTiles(SHOP, 2 * half, high / 0.8, base);
    main.panel(
      [
        [x0, base, z0],
        [x1, base, z1],
        [x1, base + high, z1],
        [x0, base + high, z0],
      ],
      frameColor,
      normal,
      { uv },
    );
  };
  const end = w / 2 - 0.3;
  // As many whole panes as fit on either side of the doors.
  const reach = (roomM: number) => half * (1 + 2 * Math.max(0, Math.floor((roomM / half - 1) / 2)));
  lobby(x - reach(x + end), z, x + reach(end - x), z, [0, 0, -1]);
  for (const side of [-1, 1]) lobby(side * end, z, side * end, Math.min(-front - 0.4, z + 6 * half), [side, 0, 0]);
  main.box(x - 1.9, base + high, front - 1, x + 1.9, base + high + 0.22, z, frameColor, { skip: ["+z"] });
  const handles = detail.isPlain ? [] : [-1, 1];
  for (const side of handles)
    detail.box(x + 0.14 * side - 0.02, base + 0.8, z - 0.09, x + 0.14 * side + 0.02, base + 1.9, z - 0.05, 0xd9dbdc, {
      skip: ["+z", "+y", "-y"],
    });
  addBoard(detail, name, x, 1.5, base + high + 0.22, front - 0.8, frameColor, 0xf2efe8);
}
