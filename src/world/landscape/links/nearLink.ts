import { cellKey } from "../../space/cells";
import { listIn } from "../../space/spatialHash";

type Line = Readonly<Record<"xs" | "zs", Float64Array>>;

const cellM = 60;
const tables = new WeakMap<Line, Map<number, number[]>>();

/** Whether a place lies within `withinM` of a line, at most 60 m. Looks at every third of the line's points. */
export function nearLinkRoute(line: Line, x: number, z: number, withinM = cellM): boolean {
  const table = tables.get(line) ?? tableOf(line);
  tables.set(line, table);
  const cx = Math.floor(x / cellM);
  const cz = Math.floor(z / cellM);
  for (let ix = cx - 1; ix <= cx + 1; ix++) {
    for (let iz = cz - 1; iz <= cz + 1; iz++) {
      if (table.get(cellKey(ix, iz))?.some((k) => (line.xs[k] - x) ** 2 + (line.zs[k] - z) ** 2 <= withinM * withinM))
        return true;
    }
  }
  return false;
}

function tableOf({ xs, zs }: Line): Map<number, number[]> {
  const table = new Map<number, number[]>();
  for (let k = 0; k < xs.length; k += 3)
    listIn(table, cellKey(Math.floor(xs[k] / cellM), Math.floor(zs[k] / cellM)), k);
  return table;
}
