/** How the rows of `pr_grandstand` lie: its model and whoever stands there have to agree. */
export const grandstand = {
  rows: 5,
  seats: 18,
  rowM: 0.86,
  /** Distance from the model's front to the first row. */
  edgeM: 0.35,
  floorOf: (row: number): number => 0.35 + 0.36 * row,
  /** Metres along the row from its middle to a seat. An aisle runs up the middle. */
  seatAt: (seat: number): number => (seat < 9 ? -1 : 1) * 0.42 + (seat - 8.5) * 0.5,
};
