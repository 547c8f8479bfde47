import type { Point } from "../../../../mesh/polygons";
import type { StoneMeshBuilder } from "../../../stone/stoneMeshBuilder";
import { landmarkPalette, landmarkTiles } from "../../kit/landmarkPalette";

const { white, wood, woodDark, dark } = landmarkPalette;
const { boards, plain } = landmarkTiles;
const railY = 0.55;
const deckY = 0.3;
/** Height of the keel, below the water. */
const keelY = -0.35;
/** Metres by which the rail is higher at the bow. */
const bowRiseM = 0.28;

/** A small boat on the water, its bow along `yaw`. */
export function boatHull(
  b: StoneMeshBuilder,
  sails: StoneMeshBuilder,
  x: number,
  z: number,
  yaw: number,
  length: number,
  beam: number,
  colour: number,
  mast: boolean,
  high: boolean,
): void {
  b.frame(x, 0, z, yaw);
  sails.frame(x, 0, z, yaw);
  hull(b, length, beam, colour, high);
  if (high) b.box(-0.15, deckY, -0.38 * beam, 0.15, 0.5, 0.38 * beam, woodDark, boards);
  if (length > 6) wheelhouse(b, -length / 2 + 0.8, high);
  if (mast) {
    const mastX = 0.12 * length;
    b.prism(mastX, 0, 0.35, 5.75, 0.07, 0.05, high ? 6 : 4, woodDark, plain, { vary: 0 });
    b.beam([mastX, 1.68, 0], [mastX - 2.15, 1.68, 0], 0.08, 0.08, woodDark, plain, true);
    if (high)
      sails.poly(
        [
          [mastX - 0.05, 1.75, 0],
          [mastX - 0.05, 5.45, 0],
          [mastX - 2, 1.75, 0],
        ],
        0xd8c9a8,
        plain,
        { vary: 0 },
      );
  }
  b.frame();
  sails.frame();
}

function hull(b: StoneMeshBuilder, length: number, beam: number, colour: number, high: boolean): void {
  const half: readonly (readonly [number, number])[] = [
    [0.4 * length, 0.3 * beam],
    [length / 4, beam / 2],
    [-length / 2 + 0.2, beam / 2 - 0.05],
  ];
  const outline = [
    [length / 2, 0] as const,
    ...half,
    [-length / 2, 0] as const,
    ...half.map(([x, z]) => [x, -z] as const).reverse(),
  ];
  const ring = (along: number, across: number, y: number, rise = 0) =>
    outline.map(([x, z]): Point => [x * along, y + rise * Math.max(0, (2 * x) / length) ** 2, z * across]);
  const top = ring(1, 1, railY, bowRiseM);
  const keel = ring(0.85, 0.45, keelY);
  const deck = high ? ring(0.9, 0.82, deckY) : ring(1, 1, railY - 0.05);
  const own = b.varyColor(colour, 0.02);
  b.poly(deck, wood, boards, { inside: [0, -1, 0] });
  top.forEach((a, i) => {
    const next = (i + 1) % top.length;
    // Triangles, since a strip of four corners isn't flat where the bow rises.
    for (const face of [
      [a, top[next], keel[next]],
      [a, keel[next], keel[i]],
    ])
      b.poly(face, own, plain, { inside: [0, 0.2, 0], vary: 0 });
    if (!high) return;
    const beyond: Point = [a[0] + top[next][0], -1, a[2] + top[next][2]];
    for (const face of [
      [a, top[next], deck[next]],
      [a, deck[next], deck[i]],
    ])
      b.poly(face, white, plain, { inside: beyond, vary: 0 });
    b.beam(a, top[next], 0.09, 0.07, wood, plain);
  });
}

function wheelhouse(b: StoneMeshBuilder, x: number, high: boolean): void {
  b.box(x, deckY, -0.7, x + 1.4, 1.8, 0.7, white, plain, { vary: 0 });
  b.box(x - 0.1, 1.8, -0.8, x + 1.5, 1.9, 0.8, 0x2f5d8a, plain, { skip: [] });
  if (!high) return;
  b.box(x + 0.2, 1.15, -0.72, x + 1.2, 1.62, 0.72, dark, plain, { vary: 0 });
  b.box(x + 1.3, 1.15, -0.55, x + 1.42, 1.62, 0.55, dark, plain, { vary: 0 });
}
