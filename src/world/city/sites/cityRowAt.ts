import type { CityRow, LapShare, Side } from "../../records";

/** The row of houses beside a share of the lap. */
export function cityRowAt<Row extends Pick<CityRow, "side"> & LapShare>(
  rows: readonly Row[],
  share: number,
  side: Side,
): Row | undefined {
  return rows.find((row) => row.side === side && row.from <= share && share < row.to);
}
