/** Surfaces of modern and of large buildings. Geometry and shaders contain these numbers. */
export const ModernCell = {
  KRAN: 0,
  WOHN: 1,
  CURTAIN: 2,
  BETON: 3,
  BRICK: 4,
  BRICKWIN: 5,
  METALL: 6,
  MEMBRAN: 7,
  GLASDACH: 8,
  PFLASTER: 9,
  BLECH: 10,
  HALLE: 11,
  ROT: 12,
  WARM: 13,
  WEISS: 14,
  KIES: 15,
} as const;
export type ModernCell = (typeof ModernCell)[keyof typeof ModernCell];

export const modernCellsAcross = 4;

/** Where a cell begins on the sheet, which is 1 wide. */
export const modernCellOrigin = (cell: ModernCell): [u: number, v: number] => [
  (cell % modernCellsAcross) / modernCellsAcross,
  Math.floor(cell / modernCellsAcross) / modernCellsAcross,
];
