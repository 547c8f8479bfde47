import type { RoutePoint, WorldLayout } from "../src/world/records";

/** What a recipe asks for and what the world has: metres from the road, or how many were built. */
export interface RouteFeature {
  atM: number;
  name: string;
  wanted: number;
  real: number;
  unit: "m" | "built";
}

export function routeFeatures({ def, route, field, scenery, windGroups }: WorldLayout): RouteFeature[] {
  const point = (share: number) => route.pointAt(share * route.length);
  const feature = (
    at: number,
    name: string,
    wanted: number,
    real: number,
    unit: RouteFeature["unit"] = "m",
  ): RouteFeature => ({ atM: at * route.length, name, wanted, real, unit });
  const fromRoad = (x: number, z: number) => field.index.nearest(x, z, 500)?.d ?? Infinity;
  const toWater = (from: RoutePoint, side: number) => {
    for (let offset = 0; offset < 500; offset++) {
      const x = from.x - from.dirZ * offset * side;
      const z = from.z + from.dirX * offset * side;
      if (field.heightAt(x, z) < (field.waterAt(x, z) ?? -Infinity)) return offset;
    }
    return Infinity;
  };

  return [
    ...def.villages.map(({ at, houses }, i) => feature(at, "village", houses, scenery.houses(i).length, "built")),
    ...def.lakes.map(({ at, side, r, offset }) => feature(at, `lake of ${r} m`, offset - r, toWater(point(at), side))),
    ...def.ponds.map(({ at, r, offset }) =>
      feature(at, `pond of ${r} m`, Math.abs(offset) - r, toWater(point(at), Math.sign(offset))),
    ),
    ...def.rivers.map(({ cross, width }) => {
      const { x, z } = point(cross?.at ?? 0);
      return feature(cross?.at ?? 0, `river of ${width} m`, 0, field.riverAt(x, z)?.d ?? Infinity);
    }),
    ...scenery
      .landmarks()
      .map(({ kind, at, lat, x, z }) => feature(at / route.length, kind, Math.abs(lat), fromRoad(x, z))),
    ...scenery
      .citySites()
      .map(({ kind, at, lat, x, z }) => feature(at / route.length, kind, Math.abs(lat), fromRoad(x, z))),
    ...windGroups.map(({ at, count }, i) =>
      feature(at / route.length, "wind turbines", count, scenery.windmills(i).length, "built"),
    ),
  ];
}
