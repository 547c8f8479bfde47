import type { Circle, WorldLayout } from "../../../records";
import type { PlacedLandmark } from "./placedLandmark";
import { routeLandmarks } from "./routeLandmarks";

/** Where nothing else may stand because a landmark does. */
export function landmarkKeepouts(world: WorldLayout): Circle[] {
  return routeLandmarks(world.def.id, world).flatMap((landmark) => [
    ...(landmark.r > 0 ? [circleOf(landmark)] : []),
    ...groundTaken(landmark),
  ]);
}

/** Metres from the road's middle to where a village's houses may begin. */
const vergeM = 10;

const circleOf = ({ x, z, r }: Circle): Circle => ({ x, z, r });

/** A circle in a landmark's own coordinates: metres along its x axis and to its front, and a radius. */
type Spot = readonly [along: number, ahead: number, r: number];

const row = (from: number, to: number, step: number, spot: (at: number) => Spot): Spot[] =>
  Array.from({ length: Math.floor((to - from) / step) + 1 }, (_, k) => spot(from + k * step));
const bothSides = (spots: readonly Spot[]): Spot[] =>
  spots.flatMap(
    ([along, ahead, r]) =>
      [
        [along, ahead, r],
        [-along, ahead, r],
      ] as const,
  );

/**
 * Circles of ground that a landmark takes besides its own. What is long or lies at the water has no single circle:
 * other landmarks may stand close to it, but no reed or bench in it. Market squares and churches are open towards the
 * road.
 */
function groundTaken({ kind, x, z, yaw, lat, r: reachM, path = [], p = {} }: PlacedLandmark): Circle[] {
  const place = ([along, ahead, r]: Spot): Circle => ({
    x: x + Math.cos(yaw) * along + Math.sin(yaw) * ahead,
    z: z - Math.sin(yaw) * along + Math.cos(yaw) * ahead,
    r,
  });
  /** Circles along the path, `lat` metres to the right of it. */
  const beside = (lat: number, r: number) =>
    path.map(([px, pz, , dirX, dirZ]): Circle => ({ x: x + px - dirZ * lat, z: z + pz + dirX * lat, r }));
  switch (kind) {
    case "marktplatz":
    case "holzkirche": {
      const toRoadM = Math.abs(lat) - vergeM - reachM;
      return row(-16, 16, 8, (along) => [along, reachM + toRoadM / 2, toRoadM / 2]).map(place);
    }
    // Quay and the way to it, boathouses, jetty with its boats.
    case "fischerhafen":
      return [
        ...row(-18, 18, 6, (along) => [along, 4, 6]),
        [0, 12, 4] as const,
        [-14.5, -6, 7] as const,
        [-5.5, -6, 7] as const,
        ...row(8, 38, 6, (out) => [4, -out, 6]),
      ].map(place);
    case "hafenmole": {
      const { len = 70 } = p;
      // The mole, and the stairs down to it.
      return [
        ...row(0, 10, 1, (tenth) => [7 * (tenth / 10) ** 2, -11 + ((len + 11) * tenth) / 10, 9]),
        ...row(20, 24, 2, (back) => [0, -back, 2]),
      ].map(place);
    }
    case "wehr": {
      const { width = 30 } = p;
      return [
        ...row(-width / 2, width / 2, 5, (along) => [along, 0, 7]),
        [-width / 2 - 7, 0, 6] as const,
        [width / 2 + 1, 0, 4] as const,
      ].map(place);
    }
    case "tunnelportal":
      return bothSides([
        [9, 1, 3],
        [12, 2, 3],
        [14, 5.5, 3],
        [16.5, 9.5, 3],
        [24, 6, 9],
      ]).map(place);
    case "lawinengalerie": {
      const { side = 1 } = p;
      // The gallery, and the slope that leans on it.
      return [
        ...beside(side * 10.5, 4.5),
        ...beside(side * 20, 8),
        ...beside(side * 33, 8),
        ...beside(-side * 7.5, 1.5),
      ];
    }
    case "stuetzmauer":
      return path.map(([px, pz]) => ({ x: x + px, z: z + pz, r: 1 }));
    default:
      return [];
  }
}
