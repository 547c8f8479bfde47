import type { WorldLayout } from "../src/world/records";
import { besideRoute } from "../src/world/routes/besideRoute";
import type { RouteFeature } from "./routeFeatures";

/**
 * The city's scenes stand at fixed route distances and places, whatever the recipe says: this tells whether the road
 * still fits them.
 */
export function cityFeatures({ route, field, scenery }: WorldLayout): RouteFeature[] {
  const feature = (atM: number, name: string, wanted: number, real: number): RouteFeature => ({
    atM,
    name,
    wanted,
    real,
    unit: "m",
  });
  const inRiver = (atM: number, across: number) => {
    const { x, z } = besideRoute(route, atM, across);
    return field.heightAt(x, z) < (field.riverAt(x, z)?.alt ?? -Infinity);
  };
  const toRiver = (atM: number, side: number) =>
    Array.from({ length: 300 }, (_, across) => across).find((across) => inRiver(atM, side * across)) ?? Infinity;
  const toCathedral = (atM: number, across: number) => {
    const { x, z } = besideRoute(route, atM, across);
    return Math.min(
      ...scenery
        .citySites()
        .filter(({ kind }) => kind === "dom")
        .map((site) => Math.hypot(x - site.x, z - site.z)),
    );
  };
  const angler = besideRoute(route, 4100, -35);
  const [pond] = field.opt.lakes;

  return [
    ...scenery
      .citySites()
      .filter(({ kind }) => ["hohenzollern", "severin", "deutzerBruecke"].includes(kind))
      .map(({ kind, at, x, z }) => feature(at, `${kind} to mid-river`, 0, field.riverAt(x, z)?.d ?? Infinity)),
    ...[1000, 1260].map((atM) => feature(atM, "promenade to river", 76, toRiver(atM, 1))),
    ...[8480, 8690].map((atM) => feature(atM, "river steps to river", 76, toRiver(atM, -1))),
    feature(
      4100,
      "angler to shore",
      25,
      Math.hypot(angler.x - pond.x, angler.z - pond.z) - field.lakeRadius(0, angler.x, angler.z),
    ),
    feature(7780, "musicians to cathedral", 166, toCathedral(7780, 24)),
    feature(7880, "pigeons to cathedral", 79, toCathedral(7880, 28)),
    feature(8318, "party ship to river", 0, inRiver(8318, 80) ? 0 : toRiver(8318, 1)),
    // Level that ships fall back to where they are outside of the river.
    feature(8226, "river above the sea", 40.4, field.riverAt(0, -955)?.alt ?? Infinity),
    feature(14_100, "arena to road", 130, field.index.nearest(1020, -440, 500)?.d ?? Infinity),
  ];
}
