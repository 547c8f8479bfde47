import type { Point } from "../../mesh/polygons";
import { FacadeCell } from "../atlas/facadeCells";
import type { ColorMeshBuilder, WallTiles } from "../mesh/colorMeshBuilder";
import { pickColor } from "../street/props/furniture";
import { buildGroundFloor } from "./groundFloor";
import {
  addBalcony,
  addBand,
  addChimney,
  addDormer,
  addStoreys,
  darkenColor,
  darkTop,
  fireWall,
  type HouseBuilders,
  type HousePlot,
  slateColors,
  trimShade,
  wallTiles,
} from "./houseParts";
import { addShopAwning } from "./shopAwning";
import { furnishStreetLevel } from "./streetLevel";

const walls = [
  0xebdfc8, 0xdcbd8c, 0xcbd1d6, 0xe6c8b6, 0xd2dbc2, 0xf2e8d2, 0xbccad4, 0xecd29e, 0xdaab8e, 0xddd6c6, 0xe4b9a2,
  0xc9d6dc,
];
const tileColors = [0xa0503a, 0x8a4434, 0xb0634a, 0x6e5048];
const groundM = 4.2;
const storeyM = 3.4;
/**
 * Place of the painted windows: where they begin across a tile, and how many metres above the floor their panes begin.
 */
const windowFrom = 0.26;
const sillM = 0.2 * storeyM;
const { SHOP, SHOP2, GASTRO, GZ_GROUND, DOOR, GZ_WIN, GZ_WIN2, GZ_WIN3, PUTZ, SLATE, TILE } = FacadeCell;

/** Builds a house as of a hundred years ago, with cornices, and often with a bay window and balconies. */
export function buildPeriodHouse(to: HouseBuilders, plot: HousePlot, random: () => number): void {
  const { x0, x1, half, height, base } = plot;
  const { main, detail } = to;
  const width = x1 - x0;
  const wall = pickColor(walls, random());
  const trim = trimShade(wall, 0.45);
  const seed = Math.floor(random() * 97);
  const storeys = Math.max(2, Math.round((height - groundM) / storeyM));
  const first = base + groundM;
  const eaves = first + storeyM * storeys;
  const isShop = random() < 0.65;
  const shop = random();
  const ground = isShop ? (shop < 0.4 ? SHOP : shop < 0.75 ? SHOP2 : GASTRO) : random() < 0.5 ? GZ_GROUND : DOOR;
  const window = random();
  const upper = wallTiles(window < 0.4 ? GZ_WIN3 : window < 0.7 ? GZ_WIN : GZ_WIN2, 2.4, storeyM, first, seed);
  const floor = buildGroundFloor(main, plot, { cell: ground, window: GZ_WIN, wall, highM: groundM, wideM: 3.2, seed });
  addStoreys(main, plot, first, eaves, wall, upper, { top: darkTop });

  main.box(x0, eaves - 0.4, -half - 0.38, x1, eaves + 0.1, -half + 0.3, trim);
  addBand(detail, plot, first - 0.13, 0.27, 0.16, trim);
  for (let storey = 1; storey < storeys; storey++)
    addBand(detail, plot, first + storeyM * storey - 0.06, 0.12, 0.09, trim);

  const axes = Math.max(1, Math.round(width / 2.4));
  const apart = width / axes;
  const axisAt = (axis: number) => x0 + apart * (axis + 0.5);
  const slate = pickColor(slateColors, random());
  const roof = random();
  if (roof < 0.42) {
    main.hip(x0, x1, -half, half, eaves, 3.1, 1.5, slate, SLATE, darkTop);
    for (let axis = 0; axis < axes; axis += axes > 2 ? 2 : 1) {
      addDormer(
        main,
        axisAt(axis),
        eaves + 0.4,
        -half + 0.35,
        { wide: 1.1, high: 1.6, deep: 1.25, roofM: 0.55 },
        slate,
        SLATE,
      );
    }
  } else if (roof < 0.75) {
    const tiles = pickColor(tileColors, random());
    const high = 0.72 * half;
    const slope = high / (half + 0.25);
    const side = plot.isFree.some(Boolean)
      ? { color: wall, uv: { ...upper, cell: PUTZ } }
      : fireWall(plot, wall, eaves);
    main.gable(x0, x1, -half - 0.25, half + 0.25, eaves, high, true, tiles, side.uv, TILE, side.color);
    const dormers = Math.max(1, Math.floor(width / 3.6));
    for (let i = 0; i < dormers; i++) {
      const x = x0 + (width * (i + 0.5)) / dormers;
      addDormer(
        main,
        x,
        eaves + 1.15 * slope - 0.1,
        -half + 0.9,
        { wide: 1.1, high: 1.35, deep: 1.4, roofM: 0.5 },
        tiles,
        TILE,
      );
    }
  } else {
    main.box(x0 + 0.1, eaves, -half + 0.2, x1 - 0.1, eaves + 0.6, half - 0.2, wall, { top: darkTop, skipDown: true });
  }

  let bayAxis = -1;
  if (width > 6.5 && storeys >= 2 && random() < 0.6) {
    bayAxis = Math.floor(random() * axes);
    const reach = Math.min(0.625 * apart, 1.6);
    // Bay windows end before the house does: where those of two neighbours met, their fronts would flicker.
    const [left, right] = [Math.max(x0 + 0.08, axisAt(bayAxis) - reach), Math.min(x1 - 0.08, axisAt(bayAxis) + reach)];
    const wide = right - left;
    const bay = { x: (left + right) / 2, wide, low: first + 0.5, high: eaves - 0.6, front: -half - 0.95, back: -half };
    addBay(main, bay, wall, { ...upper, su: wide / 2, seed: seed + 3 }, slate, trimShade(wall, 0.2));
    // Cornices run around the bay window: without them, all that shows from below is its foot, like an awning over
    // nothing.
    const floors = Array.from({ length: storeys - 1 }, (_, i) => first + storeyM * (i + 1) - 0.06);
    for (const y of [bay.low, ...floors, bay.high - 0.12])
      addBand(
        detail,
        { x0: bay.x - wide / 2 - 0.07, x1: bay.x + wide / 2 + 0.07, half: half + 0.95 },
        y,
        0.12,
        0.07,
        trim,
        0.95,
      );
  }
  for (let storey = 1; storey < storeys; storey++) {
    for (let axis = 0; axis < axes; axis++) {
      if (axis === bayAxis || random() > 0.22) continue;
      const floor = first + storeyM * storey;
      addBalcony(detail, axisAt(axis), floor, half);
      addDoorFoot(detail, { x: axisAt(axis), floor, front: -half - 0.03, apart }, wall, {
        ...upper,
        su: apart,
        seed: seed + axes - 1 - axis,
      });
    }
  }
  const hasAwning = isShop && random() < 0.5;
  if (hasAwning) addShopAwning(to, plot, base + 3.6, 1.5, random);
  furnishStreetLevel(detail, plot, floor, { signY: base + 3.3, trim, hasAwning });
  if (random() < 0.7) addChimney(main, x0 + 0.8, 0.2 * half, eaves + 0.2, eaves + 3.6, 0x8a6a58);
}

/** Lets the window behind a balcony reach down to its floor, with panes of the same bay. */
function addDoorFoot(
  to: ColorMeshBuilder,
  { x, floor, front, apart }: Record<"x" | "floor" | "front" | "apart", number>,
  wall: number,
  { seed = 0, y0, ...tiles }: WallTiles,
): void {
  const half = (0.5 - windowFrom) * apart;
  const [low, high] = [floor + 0.05, floor + sillM];
  const uv = { ...tiles, fit: false, seed: seed + windowFrom, y0: y0 + low - floor - sillM };
  to.panel(
    [
      [x - half, low, front],
      [x + half, low, front],
      [x + half, high, front],
      [x - half, high, front],
    ],
    wall,
    [0, 0, -1],
    { uv },
  );
}

function addBay(
  to: ColorMeshBuilder,
  { x, wide, low, high, front, back }: Record<"x" | "wide" | "low" | "high" | "front" | "back", number>,
  wall: number,
  uv: WallTiles,
  roof: number,
  foot: number,
): void {
  const [x0, x1] = [x - wide / 2, x + wide / 2];
  to.box(x0, low, front, x1, high, back, wall, { uv, skipDown: true });
  to.hip(x0 - 0.06, x1 + 0.06, front - 0.06, back + 0.05, high, 0.8, 0.5, roof, SLATE);
  // The bay window grows out of the wall below, in a hollow that is darkest where it meets the floor.
  const curve = [
    [0, 0.9, 0],
    [0.1, 0.58, 0.42],
    [0.32, 0.24, 0.28],
    [0.72, 0, 0.14],
  ] as const;
  for (let k = 1; k < curve.length; k++) {
    const [[down0, out0], [down1, out1, shade]] = [curve[k - 1], curve[k]];
    const edge = (down: number, out: number, x: number, z: number): Point => [
      x + (x === x0 ? 1 : -1) * 0.3 * (1 - out),
      low - down,
      back + (z - back) * out,
    ];
    const ring = (down: number, out: number): Point[] => [
      edge(down, out, x0, front),
      edge(down, out, x1, front),
      edge(down, out, x1, back),
      edge(down, out, x0, back),
    ];
    to.hull(
      [...ring(down0, out0), ...ring(down1, out1)],
      [
        [0, 1, 5, 4],
        [0, 4, 7, 3],
        [1, 2, 6, 5],
      ],
      darkenColor(foot, shade),
    );
  }
}
