import type { RouteEntry } from "../../records";

/**
 * A route with the same road, but close above a lake that fills its whole loop, with two islands. Nothing else there
 * holds water.
 */
export function flooded(entry: RouteEntry): RouteEntry {
  return {
    ...entry,
    id: `${entry.id}-flooded`,
    elevation: [[0, 3]],
    lakes: [],
    ponds: [],
    rivers: [],
    landmarks: [],
    lake: { depth: 8, shore: 40 },
    islands: [
      { x: 500, z: 700, r: 120, h: 9 },
      { x: 900, z: 500, r: 70, h: 6 },
    ],
  };
}
