import type { Point } from "../../mesh/polygons";

/**
 * The musical dome's plan is an ellipse, in metres. Its tent reaches beyond the walls and hangs on masts, each given by
 * its x and about the height to which it lifts the cloth.
 */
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

/** Height of the cloth if it had no rim. */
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

/** Height of the cloth's rim: 6.2 m at the ropes, which pull it down, and up to 8.8 m between them. */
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

/**
 * Height above the ground at which the cloth passes over the wall, for each column of points. The wall stands on the
 * plan's ellipse.
 */
export function clothOverWall(rings: readonly (readonly Point[])[]): number[] {
  const at = (rings.length - 1) * (1 - 1 / dome.overhang);
  const ring = Math.floor(at);
  return rings[ring].map(([, y], column) => y + (rings[ring + 1][column][1] - y) * (at - ring));
}
