import { expect, it } from "vitest";
import { cellPx } from "./bakeCells";
import { facadeCellPainters, facadePictures } from "./facadeAtlas";
import { FacadeCell, facadeCellOrigin } from "./facadeCells";
import { modernPictures } from "./modernAtlas";
import { ModernCell, modernCellOrigin } from "./modernCells";
import { modernCellPainters } from "./modernPainters";

it("knows where each cell begins", () => {
  expect([0, 13, 28].map((cell) => facadeCellOrigin(cell as FacadeCell))).toEqual([
    [0, 0],
    [0.625, 0.125],
    [0.5, 0.375],
  ]);
  expect([5, 15].map((cell) => modernCellOrigin(cell as ModernCell))).toEqual([
    [0.25, 0.25],
    [0.75, 0.75],
  ]);
});

/** Red, green and blue in bytes, then tint and glass. */
const facadeAt = (cell: FacadeCell, u: number, v: number) => {
  const [r, g, b, tint, glass] = Array.from(facadeCellPainters[cell](u, v, 0));
  return [r, g, b].map((share) => Math.round(255 * share)).concat(tint, glass);
};

it.each<[place: string, cell: FacadeCell, u: number, v: number, texel: number[]]>([
  ["a house's own colour", FacadeCell.PLAIN, 0.5, 0.5, [255, 255, 255, 1, 0]],
  ["a window's frame", FacadeCell.ALT_WIN, 0.29, 0.5, [236, 234, 228, 0, 0]],
  ["the foot of its pane", FacadeCell.ALT_WIN, 0.4, 0.279, [52, 62, 76, 0, 1]],
  ["the shade beside it", FacadeCell.ALT_WIN, 0.73, 0.5, [186, 186, 186, 1, 0]],
  ["its sill", FacadeCell.ALT_WIN, 0.5, 0.23, [214, 208, 198, 0, 0]],
  ["the arch of an old ground floor", FacadeCell.ALT_GROUND, 0.5, 0.82, [82, 58, 42, 0, 0]],
  ["the stones around it", FacadeCell.ALT_GROUND, 0.5, 0.84, [222, 214, 200, 0, 0]],
  ["a lamp in a restaurant", FacadeCell.GASTRO, 0.28, 0.47, [255, 222, 160, 0, 0.15]],
  ["mortar", FacadeCell.BRICK, 0.5, 0.01, [206, 200, 190, 0, 0]],
  ["a gable over a window", FacadeCell.GZ_WIN3, 0.5, 0.92, [255, 255, 255, 1, 0]],
  ["the panel below that window, up to its sill", FacadeCell.GZ_WIN3, 0.5, 0.168, [255, 255, 255, 1, 0]],
  ["the wall beside that gable", FacadeCell.GZ_WIN3, 0.7, 0.92, [238, 238, 238, 1, 0]],
])("paints %s", (_, cell, u, v, texel) => {
  expect(facadeAt(cell, u, v)).toEqual(texel);
});

it("lights flats above their balconies only, and signal lamps always", () => {
  const masks = (cell: ModernCell, u: number, v: number) => Array.from(modernCellPainters[cell](u, v, 0)).slice(4);
  expect(masks(ModernCell.WOHN, 0.3, 0.3)).toEqual([0.8, 0, 0, 0]);
  expect(masks(ModernCell.WOHN, 0.3, 0.6)).toEqual([1, 1, 0, 0]);
  expect(masks(ModernCell.ROT, 0.1, 0.9)).toEqual([0.2, 0, 0, 1]);
});

it("bakes a layer for each cell, and keeps them", () => {
  const baked = facadePictures.picture;
  expect(baked.colours.length).toBe(29 * 4 * cellPx ** 2);
  expect(baked.masks.length).toBe(baked.colours.length / 4);
  expect(facadePictures.steps().next()).toEqual({ done: true, value: baked });
  // The middle of a window's left pane, and the wall beside it.
  const texel = (bytes: Uint8Array, px: number, cell: number, u: number, v: number) =>
    Array.from(bytes.slice(4 * (px * px * cell + px * Math.floor(v * px) + Math.floor(u * px))).slice(0, 4));
  const [pane, wall] = [0.4, 0.1].map((u) => ({
    colour: texel(baked.colours, cellPx, FacadeCell.ALT_WIN, u, 0.45),
    mask: texel(baked.masks, cellPx / 2, FacadeCell.ALT_WIN, u, 0.45),
  }));
  expect([pane.colour[3], pane.mask[3], wall.colour[3], wall.mask[3]]).toEqual([0, 255, 255, 0]);
  expect(modernPictures.picture.masks.length).toBe(16 * cellPx ** 2);
});
