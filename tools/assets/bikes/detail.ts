import type { DetailSpec } from "../../../src/world/riders/bikes/detail";

/**
 * The three files of each bike: what is added to the file's name, the most triangles allowed, and how finely it is
 * built.
 */
export const levels: readonly { suffix: string; triangles: number; detail: DetailSpec }[] = [
  { suffix: "", triangles: 25_000, detail: { lvl: 2, hi: true, hd: true, rad: 14, ls: 3, lc: 12, wheel: 68, cyl: 12 } },
  {
    suffix: "_lod1",
    triangles: 7000,
    detail: { lvl: 1, hi: true, hd: false, rad: 7, ls: 1, lc: 5, wheel: 32, cyl: 6 },
  },
  {
    suffix: "_lod2",
    triangles: 1300,
    detail: { lvl: 0, hi: false, hd: false, rad: 4, ls: 1, lc: 2, wheel: 22, cyl: 4 },
  },
];
