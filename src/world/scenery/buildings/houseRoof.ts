import type { Point } from "../../mesh/polygons";
import { unit } from "../../mesh/solids";
import type { VillageHouse } from "../../records";
import { hash3 } from "../../space/random";
import { type Facets, type Frame, inFrame } from "./facets";
import { houseColours as colours } from "./houseColours";
import type { HouseParts } from "./houseParts";
import type { HouseSurface } from "./houseSurfaces";

const overhangM = 0.5;
const eaveDropM = 0.25;
const roofThickM = 0.18;
const snowM = 0.27;
const aboveRidgeM = 0.5;
const halfTurn = Math.PI;
/** How bright boards are that look down. */
export const soffit = 0.3;

/** What a roof is covered with. `brightness` is a factor on its colour. */
export interface Cover {
  colour: number;
  brightness: number;
  /** Colour of the boards at its edges. */
  board: number;
  /** Colour of the snow on it. */
  snow?: number;
  /** What it is made of, if not tiles. */
  surface?: HouseSurface;
}

export interface RoofShape {
  /** Height from the eaves to the ridge. */
  highM: number;
  /** Share of the roof's height up to which its gables are upright. Above, they lean back as a small slope. */
  gable: number;
}

export const steepness = (w: number, roofM: number): number => (roofM + eaveDropM) / (w / 2 + overhangM);

/** Height up to which the wall of a gable is upright; infinite if its top doesn't lean back. */
export function gableTopM({ w, h }: VillageHouse, { highM, gable }: RoofShape): number {
  const slope = steepness(w, highM);
  return gable === 1
    ? Infinity
    : h + 0.2 + highM - slope * ((1 - gable) * (w / 2 + overhangM) - overhangM) - roofThickM;
}

/** Adds two slopes with boards at their ends, and a gutter along each eave. */
export function addRoof(
  { roofs, trim }: HouseParts,
  frame: Frame,
  { w, h, d }: VillageHouse,
  { highM, gable }: RoofShape,
  { colour, brightness, board, surface }: Cover,
): void {
  const top = h + 0.2;
  const eave = w / 2 + overhangM;
  const [low, ridge, z] = [top - eaveDropM, top + highM, d / 2 + overhangM];
  const hipM = (1 - gable) * eave;
  const cut = ridge - hipM * steepness(w, highM);
  const slope: Point[] = [
    [eave, low, z],
    [eave, low, -z],
    ...(hipM > 0 ? [[hipM, cut, -z] as const] : []),
    [0, ridge, hipM - z],
    [0, ridge, z - hipM],
    ...(hipM > 0 ? [[hipM, cut, z] as const] : []),
  ];
  const below = (points: readonly Point[]) =>
    points.map(([x, y, depth]): Point => [x, y - roofThickM, depth]).reverse();
  for (const turn of [0, halfTurn]) {
    const half = inFrame(frame, 0, 0, 0, turn);
    roofs.add(half, slope, colour, brightness, { surface });
    roofs.add(half, below(slope), board, soffit, { surface: "boards" });
    if (hipM > 0) {
      const hip: Point[] = [
        [-hipM, cut, z],
        [hipM, cut, z],
        [0, ridge, z - hipM],
      ];
      roofs.add(half, hip, colour, 0.95 * brightness);
      roofs.add(half, below(hip), board, soffit, { surface: "boards" });
      trim.add(
        half,
        [
          [-hipM, cut - roofThickM, z],
          [hipM, cut - roofThickM, z],
          [hipM, cut, z],
          [-hipM, cut, z],
        ],
        board,
        0.7,
      );
    }
    // Caps along the ridge, which stand out a little.
    const [capX, capZ, capY] = [0.19, z - hipM + 0.02, ridge + 0.07];
    const capLow = ridge - 0.19 * steepness(w, highM) + 0.035;
    roofs.add(
      half,
      [
        [capX, capLow, capZ],
        [capX, capLow, -capZ],
        [0, capY, -capZ],
        [0, capY, capZ],
      ],
      colour,
      1.15 * brightness,
      { surface: surface ?? "ridge" },
    );
    roofs.add(
      half,
      [
        [-capX, capLow, capZ],
        [capX, capLow, capZ],
        [0, capY, capZ],
      ],
      colour,
      0.8 * brightness,
      { surface: "ridge" },
    );
    trim.add(
      half,
      [
        [eave, low - roofThickM, z],
        [eave, low - roofThickM, -z],
        [eave, low, -z],
        [eave, low, z],
      ],
      board,
      0.5,
    );
    trim.box(inFrame(half, eave + 0.05, low - 0.06, 0), 0.11, 0.11, 2 * z, colours.gutter, ["-x"]);
    trim.box(inFrame(half, w / 2 + 0.1, low / 2, d / 2 - 0.2), 0.09, low, 0.09, colours.gutter, ["-x", "-y", "+y"]);
    for (const end of [1, -1]) {
      const verge: Point[] = [
        [eave, low - roofThickM, end * z],
        [eave, low, end * z],
        [hipM, cut, end * z],
        [hipM, cut - roofThickM, end * z],
      ];
      trim.add(half, end > 0 ? verge : verge.reverse(), board, 0.85);
    }
  }
}

/** Adds a chimney that rises above the ridge, so that its smoke clears the roof. */
export function addChimney({ walls, trim }: HouseParts, frame: Frame, { w, h, d }: VillageHouse, roofM: number): void {
  const [from, to] = [h + 0.6 * roofM, h + 0.2 + roofM + aboveRidgeM];
  const chimney = inFrame(frame, 0.22 * w, 0, 0.25 * d);
  walls.box(inFrame(chimney, 0, (from + to) / 2, 0), 0.6, to - from, 0.6, colours.chimney, ["-y"], {
    surface: "bricks",
  });
  trim.box(inFrame(chimney, 0, to + 0.05, 0), 0.76, 0.12, 0.76, colours.chimneyCap);
}

const dormer = { halfM: 0.8, highM: 1.25, gableM: 0.65 };
const eaveM = 0.2;

/** A small gable that looks out of the slope towards the frame's front. Returns where its window is. */
export function addDormer(
  parts: HouseParts,
  frame: Frame,
  { w, h }: VillageHouse,
  roofM: number,
  wall: number,
  roof: Cover,
): Frame {
  const { halfM: x, highM, gableM } = dormer;
  const slope = steepness(w, roofM);
  const z = 0.31 * w;
  const foot = h + 0.2 + roofM - slope * z;
  const at = inFrame(frame, 0, foot, z);
  const top = highM + gableM;
  const { walls } = parts;
  walls.add(
    at,
    [
      [-x, -0.1, 0],
      [x, -0.1, 0],
      [x, highM, 0],
      [0, top, 0],
      [-x, highM, 0],
    ],
    wall,
    [1, 1, 0.75, 0.7, 0.75],
  );
  walls.add(
    at,
    [
      [x, 0, 0],
      [x, highM, -highM / slope],
      [x, highM, 0],
    ],
    wall,
    0.85,
  );
  walls.add(
    at,
    [
      [-x, 0, 0],
      [-x, highM, 0],
      [-x, highM, -highM / slope],
    ],
    wall,
    0.85,
  );
  addSmallRoof(parts, at, dormer, slope, roof);
  return inFrame(at, 0, 0.68, 0.01);
}

/** Adds two slopes that run back into those of the house. The frame `at` lies on the slope of the house's roof. */
export function addSmallRoof(
  { roofs, trim }: HouseParts,
  at: Frame,
  { halfM: x, highM, gableM }: typeof dormer,
  slope: number,
  roof: Cover,
): void {
  const top = highM + gableM;
  const low = highM - (gableM * eaveM) / x;
  for (const side of [1, -1]) {
    const edge = side * (x + eaveM);
    const cover: Point[] = [
      [0, top, eaveM],
      [edge, low, eaveM],
      [edge, low, -low / slope],
      [0, top, -top / slope],
    ];
    const verge: Point[] = [
      [0, top - 0.13, eaveM],
      [edge, low - 0.13, eaveM],
      [edge, low, eaveM],
      [0, top, eaveM],
    ];
    const below = cover.map(([px, py, pz]): Point => [px, py - 0.1, pz]);
    roofs.add(at, side > 0 ? cover : cover.reverse(), roof.colour, roof.brightness);
    // From the street, one looks under its eaves.
    roofs.add(at, side > 0 ? below.reverse() : below, roof.board, soffit, { surface: "boards" });
    trim.add(at, side > 0 ? verge : verge.reverse(), roof.board, 0.85);
  }
}

/**
 * Cross-section of the snow on a slope, from the ridge down. `along`: share of the way to the eave; `out`: metres
 * beyond that; `up`: height above the roof, in layers of `snowM`; `looks`: its normal, down the slope and up; `light`:
 * brightness. Snow is brighter than paint, and most so where it sees all of the sky.
 */
const snowCut = [
  { along: 0, out: 0, up: 1, looks: [0, 1], light: 1.3 },
  { along: 0.12, out: 0, up: 1.15, looks: [0.8, 1], light: 1.3 },
  { along: 1, out: -0.5, up: 1.2, looks: [0.8, 1], light: 1.08 },
  { along: 1, out: -0.04, up: 0.95, looks: [0.85, 0.8], light: 1.12 },
  { along: 1, out: 0.25, up: 0.25, looks: [0.9, 0.45], light: 1.12 },
  { along: 1, out: 0.2, up: -0.55, looks: [0.9, 0.2], light: 1 },
] as const;

/** Adds a thick, soft layer of snow that hangs over the eaves a little, nowhere as straight as a board. */
export function addSnow(trim: Facets, frame: Frame, house: VillageHouse, roofM: number, colour: number): void {
  const { w, h, d } = house;
  const eave = w / 2 + overhangM;
  const [ridge, z] = [h + 0.2 + roofM, d / 2 + overhangM + 0.06];
  const slope = steepness(w, roofM);
  const pieces = Math.max(3, Math.round(z / 0.8));
  // More stations near both ends, where the snow is round.
  const stations = [
    -z,
    -z + 0.22,
    ...Array.from({ length: pieces - 1 }, (_, k) => z * ((2 * (k + 1)) / pieces - 1)),
    z - 0.22,
    z,
  ];
  for (const turn of [0, halfTurn]) {
    const half = inFrame(frame, 0, 0, 0, turn);
    const waves = stations.map(
      (_, k) => hash3(Math.round(house.x) + k, Math.round(house.z), turn > 0 ? 421 : 420) - 0.5,
    );
    const rows = stations.map((at, k) => {
      const isEnd = k === 0 || k === stations.length - 1;
      const wave = waves[k];
      return snowCut.map(({ along, out, up }): Point => {
        const x = along * eave + out + (along === 1 ? 0.14 * wave - (isEnd ? 0.05 : 0) : 0);
        // No waves at the ridge, where both halves meet.
        return [
          x,
          ridge - slope * Math.min(x, eave) + snowM * up * (isEnd ? 0.6 : 1 + (along > 0 ? 0.3 * wave : 0)),
          at,
        ];
      });
    });
    for (let k = 1; k < rows.length; k++) {
      const ends = [k - 1, k].map((row) => (row === 0 ? -0.6 : row === rows.length - 1 ? 0.6 : 0));
      for (let j = 1; j < snowCut.length; j++) {
        const [
          {
            looks: [x0, y0],
            light: above,
          },
          {
            looks: [x1, y1],
            light: below,
          },
        ] = [snowCut[j - 1], snowCut[j]];
        const [before, after] = [1 + 0.14 * waves[k - 1], 1 + 0.14 * waves[k]];
        trim.add(
          half,
          [rows[k - 1][j - 1], rows[k][j - 1], rows[k][j], rows[k - 1][j]],
          colour,
          [above * before, above * after, below * after, below * before],
          {
            normals: [
              unit([x0, y0, ends[0]]),
              unit([x0, y0, ends[1]]),
              unit([x1, y1, ends[1]]),
              unit([x1, y1, ends[0]]),
            ],
          },
        );
      }
    }
    for (const [row, end] of [
      [rows[0], -1],
      [rows.at(-1)!, 1],
    ] as const) {
      for (let j = 1; j < row.length; j++) {
        const [from, to] = [row[j - 1], row[j]];
        const below = ([x, , at]: Point): Point => [Math.min(x, eave), ridge - slope * Math.min(x, eave) - 0.1, at];
        const face = [from, below(from), below(to), to];
        trim.add(half, end > 0 ? face : face.reverse(), colour, 1.1, { normals: face.map(() => unit([0, 0.6, end])) });
      }
    }
  }
}
