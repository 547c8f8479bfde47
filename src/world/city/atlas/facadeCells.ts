/** The surfaces of houses, shops, roofs and streets. Their numbers stand in geometry and shaders. */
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

/** Ground floors without a shop count their tiles from this one, so that their walls are told from those above. */
export const groundRow = 64;

/**
 * Fronts with a balcony before each flat, from the second storey on, count their tiles from so many times the number of their storeys: the shader reads from it
 * which walls lie below one.
 */
export const balconyRows = 8;

export const facadeCellsAcross = 8;

/** Where a cell begins on the sheet, which is 1 wide. */
export const facadeCellOrigin = (cell: FacadeCell): [u: number, v: number] => [
  (cell % facadeCellsAcross) / facadeCellsAcross,
  Math.floor(cell / facadeCellsAcross) / facadeCellsAcross,
];
