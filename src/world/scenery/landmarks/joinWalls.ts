import type { PlacedLandmark } from "./siting/placedLandmark";

/**
 * Largest distance from the middle of a series to its walls, near enough for each to be shown in detail when riders
 * pass it.
 */
const reachM = 250;
/** Rows closer than this to a row of an earlier wall are left out: where bends follow closely, their walls overlap. */
const sameM = 2.9;

/** Puts the walls of one series of bends into one model, as hairpins have many in view at once. */
export function joinWalls(landmarks: readonly PlacedLandmark[]): PlacedLandmark[] {
  const series: PlacedLandmark[][] = [];
  for (const landmark of landmarks) {
    if (landmark.kind !== "stuetzmauer") continue;
    const last = series.at(-1);
    if (last && isNear([...last, landmark])) last.push(landmark);
    else series.push([landmark]);
  }
  return [...landmarks.filter(({ kind }) => kind !== "stuetzmauer"), ...series.map(asOne)];
}

const middleOf = (places: readonly number[]): number => (Math.min(...places) + Math.max(...places)) / 2;
const centreOf = (walls: readonly PlacedLandmark[]) => ({
  x: middleOf(walls.map(({ x }) => x)),
  z: middleOf(walls.map(({ z }) => z)),
});

function isNear(walls: readonly PlacedLandmark[]): boolean {
  const centre = centreOf(walls);
  return walls.every(({ x, z }) => Math.hypot(x - centre.x, z - centre.z) < reachM);
}

function asOne(walls: readonly PlacedLandmark[]): PlacedLandmark {
  const [first] = walls;
  const centre = centreOf(walls);
  const path: number[][] = [];
  for (const wall of walls) {
    const [dx, dy, dz] = [wall.x - centre.x, wall.y - first.y, wall.z - centre.z];
    const rows = (wall.path ?? []).map(([x, z, top, foot, ...way]) => [x + dx, z + dz, top + dy, foot + dy, ...way]);
    path.push(...rows.filter(([x, z]) => path.every((other) => Math.hypot(x - other[0], z - other[1]) >= sameM)));
  }
  return { ...first, ...centre, path };
}
