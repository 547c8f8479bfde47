import type { CityRow, LapShare, Side } from "../../records";

/** Finds the row of houses on one side of the road, at a share of the lap from 0 to 1. */
export function cityRowAt<Row extends Pick<CityRow, "side"> & LapShare>(
  rows: readonly Row[],
  share: number,
  side: Side,
): Row | undefined {
  return rows.find((row) => row.side === side && row.from <= share && share < row.to);
}
