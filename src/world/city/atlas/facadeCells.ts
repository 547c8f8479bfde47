/** Surfaces of houses, shops, roofs and streets. Geometry and shaders contain these numbers. */
export const FacadeCell = {
  PLAIN: 0,
  PUTZ: 1,
  ALT_WIN: 2,
  ALT_GROUND: 3,
  GZ_WIN: 4,
  GZ_WIN2: 5,
  NK_WIN: 6,
  SHOP: 7,
  DOOR: 8,
  OFFICE: 9,
  CURTAIN: 10,
  KRAN: 11,
  TILE: 12,
  SLATE: 13,
  SLABS: 14,
  COBBLE: 15,
  STONE: 16,
  BRICK: 17,
  GZ_GROUND: 18,
  ROOFFLAT: 19,
  GRASS: 20,
  GLASS: 21,
  NK_WIN2: 22,
  ALT_WIN2: 23,
  GOTHIC: 24,
  GASTRO: 25,
  SHOP2: 26,
  ALT_WIN3: 27,
  GZ_WIN3: 28,
} as const;
export type FacadeCell = (typeof FacadeCell)[keyof typeof FacadeCell];

/** Row of tiles at which ground floors without a shop begin: the shader tells them from the storeys above by it. */
export const groundRow = 64;

/**
 * Fronts with balconies begin at the row of tiles that is this many times the number of their storeys. From the row,
 * the shader knows which walls lie below a balcony.
 */
export const balconyRows = 8;

export const facadeCellsAcross = 8;

/** Where a cell begins on the sheet, which is 1 wide. */
export const facadeCellOrigin = (cell: FacadeCell): [u: number, v: number] => [
  (cell % facadeCellsAcross) / facadeCellsAcross,
  Math.floor(cell / facadeCellsAcross) / facadeCellsAcross,
];
