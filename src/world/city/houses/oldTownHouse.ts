import { FacadeCell } from "../atlas/facadeCells";
import type { WallTiles } from "../mesh/colorMeshBuilder";
import { pickColor } from "../street/props/furniture";
import { addGableWindows } from "./gableWindows";
import { buildGroundFloor } from "./groundFloor";
import {
  addBand,
  addChimney,
  addStoreys,
  type HouseBuilders,
  plotOf,
  slateColors,
  trimShade,
  wallTiles,
} from "./houseParts";
import type { CityHouse } from "./houseReach";
import { addShopAwning } from "./shopAwning";
import { furnishStreetLevel } from "./streetLevel";

const walls = [
  0xe8a598, 0xf1d589, 0x9fc0e0, 0xa9d3b0, 0xf2b48f, 0xf6ead0, 0xd9a6c0, 0xf3e19b, 0xbcd8e4, 0xe9a184, 0xb9dcc0,
  0xf7d9b8, 0xf2f0ea, 0xc9776a,
];
const groundM = 3.7;
const storeyM = 3;

/** Measures, colours and tiles from which a gable is built. */
interface Front {
  w: number;
  d: number;
  /** Altitude of the eaves. */
  eaves: number;
  wall: number;
  trim: number;
  roof: number;
  upper: WallTiles;
  /** Tiles without windows, as the gable's edge would cut these. */
  bare: WallTiles;
}

/** Builds a narrow, colourful house, mostly with its gable to the street. */
export function buildOldTownHouse(
  to: HouseBuilders,
  block: CityHouse,
  y0: number,
  base: number,
  random: () => number,
): void {
  const { w, d, h, pick } = block;
  const { main, detail } = to;
  const plot = plotOf(block, y0, base);
  const wall = pickColor(walls, pick);
  const trim = trimShade(wall, 0.6);
  const seed = Math.floor(random() * 97);
  const storeys = Math.min(4, Math.max(2, Math.round((h - groundM) / storeyM)));
  const eaves = base + groundM + storeyM * storeys;
  const ground = groundCell(random());
  const upper = wallTiles(upperCell(random()), 1.9, storeyM, base + groundM, seed);
  const roof = pickColor(slateColors, random());
  const floor = buildGroundFloor(main, plot, {
    cell: ground,
    window: FacadeCell.ALT_WIN,
    wall,
    highM: groundM,
    wideM: 2.4,
    seed,
  });
  addStoreys(main, plot, base + groundM, eaves, wall, upper, { skip: ["+y"] });

  const kind = (pick * 7.13) % 1;
  const buildGable = kind < 0.3 ? plainGable : kind < 0.58 ? steppedGable : kind < 0.8 ? curvedGable : eavesToStreet;
  buildGable(to, { w, d, eaves, wall, trim, roof, upper, bare: { ...upper, cell: FacadeCell.PUTZ } });

  addBand(detail, plot, base + groundM - 0.11, 0.22, 0.16, trim);
  for (let storey = 1; storey < storeys; storey++)
    addBand(detail, plot, base + groundM + storeyM * storey - 0.05, 0.1, 0.08, trim);
  addBand(detail, plot, eaves - 0.18, 0.18, 0.14, trim);

  const chimneys = random() < 0.75 ? (w > 6.5 && random() < 0.5 ? [-1, 1] : [-1]) : [];
  for (const side of chimneys) {
    const x = side * (0.6 + random() * Math.max(0.1, w / 2 - 1.4));
    const z = (d / 2) * (0.15 + 0.4 * random());
    addChimney(main, x, z, eaves + 0.5, eaves + 0.8 * w + 0.6 + 0.8 * random(), 0x8a5a48);
  }
  const { GASTRO, SHOP2 } = FacadeCell;
  const hasAwning = (ground === GASTRO && random() < 0.65) || (ground === SHOP2 && random() < 0.45);
  if (hasAwning) addShopAwning(to, plot, base + 3.3, 1.4, random);
  furnishStreetLevel(detail, plot, floor, { signY: base + 2.9, trim, hasAwning });
}

function groundCell(share: number): FacadeCell {
  const { GASTRO, ALT_GROUND, SHOP2, DOOR } = FacadeCell;
  return share < 0.55 ? GASTRO : share < 0.72 ? ALT_GROUND : share < 0.88 ? SHOP2 : DOOR;
}

function upperCell(share: number): FacadeCell {
  const { ALT_WIN3, ALT_WIN2, ALT_WIN } = FacadeCell;
  return share < 0.55 ? ALT_WIN3 : share < 0.8 ? ALT_WIN2 : ALT_WIN;
}

function plainGable({ main, detail }: HouseBuilders, { w, d, eaves, wall, trim, roof, upper, bare }: Front): void {
  const high = 0.85 * w;
  main.gable(-w / 2, w / 2, -d / 2, d / 2, eaves, high, false, roof, bare, FacadeCell.SLATE, wall);
  addGableWindows(main, eaves, -d / 2, (up) => (w / 2) * (1 - up / high), wall, upper);
  detail.box(-0.18, eaves + high - 0.1, -d / 2 - 0.12, 0.18, eaves + high + 0.5, -d / 2 + 0.24, trim);
}

function steppedGable({ main, detail }: HouseBuilders, { w, d, eaves, wall, trim, roof, upper, bare }: Front): void {
  const steps = 5;
  const high = 0.95 * w;
  const front = -d / 2;
  const halfAt = (t: number) => (w / 2) * (1 - t / steps) - (t > 0 ? 0.1 : 0);
  for (let t = 0; t < steps; t++) {
    const half = halfAt(t);
    const [low, top] = [eaves + (high * t) / steps, eaves + (high * (t + 1)) / steps];
    main.box(-half, low, front, half, top, front + 0.52, wall, { uv: bare, skipDown: true });
    for (const side of [-1, 1]) {
      const x = side * (half - 0.24);
      detail.box(x - 0.28, top, front - 0.04, x + 0.28, top + 0.14, front + 0.56, trim);
    }
  }
  addGableWindows(main, eaves, front, (up) => halfAt(Math.floor((up / high) * steps)), wall, upper);
  main.gable(
    -w / 2 + 0.05,
    w / 2 - 0.05,
    front + 0.5,
    d / 2,
    eaves,
    0.9 * high,
    false,
    roof,
    bare,
    FacadeCell.SLATE,
    wall,
  );
}

function curvedGable({ main, detail }: HouseBuilders, { w, d, eaves, wall, trim, roof, upper, bare }: Front): void {
  const tiers = 6;
  const front = -d / 2;
  const halfAt = (t: number) => (w / 2) * (0.22 + 0.78 * Math.cos((Math.PI * (t + 0.5)) / tiers / 2) ** 1.6);
  for (let t = 0; t < tiers; t++) {
    const half = halfAt(t);
    const low = eaves + (w * t) / tiers;
    main.box(-half, low, front, half, low + w / tiers, front + 0.47, wall, { uv: bare, skipDown: true });
    if (t !== 1 && t !== 3) continue;
    for (const side of [-1, 1])
      detail.box(side * half - 0.22, low, front - 0.03, side * half + 0.22, low + 0.4, front + 0.47, trim);
  }
  addGableWindows(main, eaves, front, (up) => (up < w ? halfAt(Math.floor((up / w) * tiers)) : 0), wall, upper);
  const top = eaves + w;
  const half = halfAt(tiers - 1);
  main.gable(-half, half, front - 0.03, front + 0.5, top, 0.55, false, trim);
  detail.ring(0, front + 0.2, top + 0.5, top + 1.1, 0.12, 0, 5, 0xd8c08a);
  main.gable(
    -w / 2 + 0.05,
    w / 2 - 0.05,
    front + 0.45,
    d / 2,
    eaves,
    0.9 * w,
    false,
    roof,
    bare,
    FacadeCell.SLATE,
    wall,
  );
}

function eavesToStreet({ main }: HouseBuilders, { w, d, eaves, wall, roof, upper, bare }: Front): void {
  main.gable(
    -w / 2 - 0.05,
    w / 2 + 0.05,
    -d / 2 - 0.25,
    d / 2 + 0.25,
    eaves,
    0.42 * d,
    true,
    roof,
    bare,
    FacadeCell.SLATE,
    wall,
  );
  const half = Math.min(w / 2 - 0.4, 1.4);
  main.box(-half, eaves - 0.05, -d / 2, half, eaves + 2.6, -d / 2 + 2.2, wall, {
    uv: { ...upper, y0: eaves },
    skipDown: true,
  });
  main.gable(
    -half - 0.1,
    half + 0.1,
    -d / 2 - 0.15,
    -d / 2 + 4.5,
    eaves + 2.6,
    1.3 * half,
    false,
    roof,
    bare,
    FacadeCell.SLATE,
    wall,
  );
}
