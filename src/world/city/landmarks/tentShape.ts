import type { Point } from "../../mesh/polygons";

/** The musical dome's plan is an ellipse. Its tent hangs on masts, each with the height that it lifts the cloth to, and reaches beyond the walls. */
export const dome = {
  halfX: 35,
  halfZ: 25,
  overhang: 1.1,
  scallops: 12,
  masts: [
    [-14, 31],
    [0, 36],
    [14, 31],
  ],
} as const;

/** Where the cloth would lie if it had no rim. */
export function tentHeight(x: number, z: number, scale: number): number {
  return (
    7.2 +
    Math.max(
      ...dome.masts.map(([mastX, top]) => {
        const awayM = Math.hypot(x - mastX * scale, z / 1.25);
        return (top - 6) * Math.exp(-awayM / (9.5 * scale)) * (1 - 0.05 * Math.min(1, awayM / 30));
      }),
    )
  );
}

/** Scallops between the ropes, from 6.2 to 8.8 m. */
export function rimHeight(angle: number): number {
  const scallop = (dome.scallops * angle) / (2 * Math.PI);
  return 6.2 + 2.6 * Math.sin(Math.PI * (scallop - Math.floor(scallop)));
}

/** The cloth as rings of points, from its rim to its middle. */
export function tentRings(scale: number, columns: number, rings: number): Point[][] {
  return Array.from({ length: rings + 1 }, (_, ring) =>
    Array.from({ length: columns }, (_, column): Point => {
      const angle = (column * 2 * Math.PI) / columns;
      const reach = dome.overhang * scale * (1 - ring / rings);
      const [x, z] = [dome.halfX * reach * Math.cos(angle), dome.halfZ * reach * Math.sin(angle)];
      const tent = tentHeight(x, z, scale);
      if (ring === 0) return [x, rimHeight(angle), z];
      return [x, Math.max(6.6, ring === 1 ? (rimHeight(angle) + tent) / 2 : tent), z];
    }),
  );
}

/** How high the cloth hangs above each column of the wall, which stands where the plan's ellipse is. */
export function clothOverWall(rings: readonly (readonly Point[])[]): number[] {
  const at = (rings.length - 1) * (1 - 1 / dome.overhang);
  const ring = Math.floor(at);
  return rings[ring].map(([, y], column) => y + (rings[ring + 1][column][1] - y) * (at - ring));
}
