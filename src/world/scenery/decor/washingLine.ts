import { BoxGeometry, BufferGeometry, Float32BufferAttribute } from "three";
import { surfaceKinds } from "../../files/models/surfaceKinds";
import type { Point } from "../../mesh/polygons";
import { composeMatrix, mixColour, paintGeometry, rodBetween } from "../eggs/eggShapes";
import { withSurface } from "../eggs/route/withSurface";

/**
 * An upright cut through a piece of washing: metres from its middle, and how far below the line the cloth begins and
 * ends there. Two cuts at one place make a step.
 */
type Cut = readonly [x: number, from: number, to: number];

interface Laundry {
  cuts: readonly Cut[];
  colours: readonly number[];
}

const greyWood = 0x6e6355;
const pegWood = 0xc9a36b;
const [halfM, topM, sagM] = [2.3, 2, 0.13];
const lineAt = (x: number): number => topM - sagM * (1 - (x / halfM) ** 2);

const bright = [0xe9e4d8, 0xc4d3de, 0xb5483e, 0x4f7499, 0xd9b24a, 0x7e9a73] as const;
/** Shirts hang by their hem, with the sleeves down. */
const shirt: Laundry = {
  cuts: [
    [-0.33, 0.5, 0.8],
    [-0.24, 0.43, 0.9],
    [-0.24, 0, 0.9],
    [-0.12, 0, 0.94],
    [-0.12, 0, 0.62],
    [0, 0, 0.56],
    [0.12, 0, 0.62],
    [0.12, 0, 0.9],
    [0.24, 0, 0.87],
    [0.24, 0.43, 0.87],
    [0.33, 0.5, 0.77],
  ],
  colours: bright,
};
const trousers: Laundry = {
  cuts: [
    [-0.22, 0, 0.98],
    [-0.13, 0, 1.02],
    [-0.03, 0, 1],
    [-0.03, 0, 0.34],
    [0.03, 0, 0.34],
    [0.03, 0, 0.97],
    [0.13, 0, 1],
    [0.23, 0, 0.95],
  ],
  colours: [0x34465e, 0x5b5347, 0x4f7499, 0x3b3d42],
};

/** A sheet or a towel, folded over the line and never quite even. */
function linen(widthM: number, longM: number, colours: readonly number[], draw: () => number): Laundry {
  const folds = Math.ceil(widthM / 0.17);
  const askew = 0.1 * (draw() - 0.5);
  return {
    colours,
    cuts: Array.from({ length: folds + 1 }, (_, k) => [
      widthM * (k / folds - 0.5),
      0,
      longM + askew * ((2 * k) / folds - 1) + 0.05 * draw(),
    ]),
  };
}

/** Two lines between posts, with a household's washing on them. */
export function washingLine(draw: () => number): BufferGeometry[] {
  const parts = [-halfM, halfM].flatMap((x) => [
    withSurface(
      paintGeometry(new BoxGeometry(0.09, topM + 0.5, 0.09), greyWood, composeMatrix(x, topM / 2 - 0.2, 0)),
      surfaceKinds.holz,
    ),
    withSurface(
      paintGeometry(new BoxGeometry(0.07, 0.07, 1.3), greyWood, composeMatrix(x, topM, 0)),
      surfaceKinds.holz,
    ),
  ]);
  for (const z of [-0.55, 0.55]) {
    for (let k = 0; k < 4; k++) {
      const [from, to] = [k, k + 1].map((end) => halfM * (end / 2 - 1));
      parts.push(rodBetween([from, lineAt(from), z], [to, lineAt(to), z], 0.012, 0xd8d4c8, 3));
    }
    for (let x = 0.25 - halfM + 0.3 * draw(); ;) {
      const kind = draw();
      const piece =
        kind < 0.3
          ? shirt
          : kind < 0.52
            ? trousers
            : kind < 0.75
              ? linen(0.5, 0.6 + 0.2 * draw(), bright, draw)
              : linen(1.15, 1.05, bright.slice(0, 2), draw);
      const widthM = piece.cuts.at(-1)![0] - piece.cuts[0][0];
      if (x + widthM > halfM - 0.2) break;
      parts.push(...hang(piece, x + widthM / 2, z, draw));
      x += widthM + 0.07 + 0.6 * draw() ** 2;
    }
  }
  return parts;
}

function hang({ cuts, colours }: Laundry, middle: number, z: number, draw: () => number): BufferGeometry[] {
  const colour = colours[Math.floor(draw() * colours.length)];
  const inFold = mixColour(colour, 0x20242c, 0.3);
  const turn = 6 * draw();
  // Pegs hold it straight; further down it falls into folds, and the air moves it.
  const foldAt = (x: number, belowM: number) => belowM * (0.07 * Math.sin(19 * x + turn) + 0.05 * Math.sin(turn));
  const cloth = twoSided(
    cuts.map(([x, from, to]) =>
      [from, to].map((belowM): Point => [middle + x, lineAt(middle + x) - belowM, z + foldAt(x, belowM)]),
    ),
    0.004,
  );
  const held = cuts.filter(([, from]) => from === 0);
  const pegs = [held[0][0] + 0.03, held.at(-1)![0] - 0.03].map((x) => {
    const y = lineAt(middle + x);
    return paintGeometry(
      twoSided(
        [-0.014, 0.014].map((aside) => [
          [middle + x + aside, y + 0.05, z],
          [middle + x + aside, y - 0.07, z],
        ]),
        0.02,
      ),
      pegWood,
    );
  });
  return [paintGeometry(cloth, (x) => (Math.sin(19 * (x - middle) + turn) < -0.2 ? inFold : colour)), ...pegs];
}

/** Makes cloth that is seen from both sides. Each row holds the upper and the lower end of a cut. */
function twoSided(cuts: readonly (readonly Point[])[], halfThickM: number): BufferGeometry {
  const corners: number[] = [];
  for (let k = 1; k < cuts.length; k++) {
    const [[a, b], [d, c]] = [cuts[k - 1], cuts[k]];
    if (a[0] === d[0]) continue;
    for (const [x, y, z] of [a, b, c, a, c, d]) corners.push(x, y, z + halfThickM);
    for (const [x, y, z] of [a, c, b, a, d, c]) corners.push(x, y, z - halfThickM);
  }
  return new BufferGeometry().setAttribute("position", new Float32BufferAttribute(corners, 3));
}
