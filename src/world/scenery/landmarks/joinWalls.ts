import type { PlacedLandmark } from "./siting/placedLandmark";

/** Nearer than this to the first wall of a series, others are drawn with it. */
const seriesM = 250;
/** Where bends follow closely, their walls overlap. */
const sameM = 2.9;

/** Puts the walls of one series of bends into one model, as hairpins have many in view at once. */
export function joinWalls(landmarks: readonly PlacedLandmark[]): PlacedLandmark[] {
  const drawn: PlacedLandmark[] = [];
  const series: PlacedLandmark[] = [];
  for (const landmark of landmarks) {
    const { kind, x, y, z, path = [] } = landmark;
    if (kind !== "stuetzmauer") {
      drawn.push(landmark);
      continue;
    }
    const isNew = ([rowX, rowZ]: readonly number[]) => !series.some((wall) => wall.path!.some(([otherX, otherZ]) => Math.hypot(x + rowX - wall.x - otherX, z + rowZ - wall.z - otherZ) < sameM));
    const rows = path.filter(isNew);
    const first = series.find((wall) => Math.hypot(wall.x - x, wall.z - z) < seriesM);
    if (first) {
      first.path = [...first.path!, ...rows.map(([rowX, rowZ, top, foot, ...way]) => [rowX + x - first.x, rowZ + z - first.z, top + y - first.y, foot + y - first.y, ...way])];
    } else {
      const wall = { ...landmark, path: rows };
      series.push(wall);
      drawn.push(wall);
    }
  }
  return drawn;
}
