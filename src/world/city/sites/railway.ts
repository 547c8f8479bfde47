import { oncePer } from "../../../core/oncePer";
import type { CitySite, WorldLayout } from "../../records";
import type { ReserveCircle } from "./reserveCircle";

/** The tracks beside the railway bridge's road, to the right of its axis, in pairs. */
export const trackOffsets = [10.8, 14.9, 21.3, 25.4, 31.8, 35.9] as const;
export const trackPairOffsets = [12.85, 23.35, 33.85] as const;
/** Strip that the railway covers, as distances to the right of the bridge's axis. */
export const railwayBand = [7.4, 40] as const;
const bandMiddleM = (railwayBand[0] + railwayBand[1]) / 2;

/**
 * Halls into which the tracks lead at both ends, along the bridge's axis: where trains come out, and where the hall
 * ends.
 */
export const westPortal = { face: -127, back: -162 } as const;
export const eastPortal = { face: 330, back: 372 } as const;

type SiteFrame = Pick<CitySite, "x" | "z" | "angle">;

/** The railway bridge. None in towns without one. */
export function hohenzollernSite({ scenery }: Pick<WorldLayout, "scenery">): CitySite | undefined {
  return scenery.citySites().find(({ kind }) => kind === "hohenzollern");
}

/** The place `along` a site's axis and to the `right` of it. */
export function siteLocalPoint({ x, z, angle }: SiteFrame, along: number, right: number): [x: number, z: number] {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  return [x + cos * along - sin * right, z + sin * along + cos * right];
}

/**
 * Guards of the bridge's ends, left of the road: a tower each, and a pedestal before it. Distance from the bridge's
 * middle along its axis, and size.
 */
const guards = [
  [161.5, 7.6],
  [153, 4],
] as const;

export function bridgeGuards(
  world: Pick<WorldLayout, "scenery">,
): { x: number; z: number; angle: number; sizeM: number }[] {
  const site = hohenzollernSite(world);
  if (!site) return [];
  return [-1, 1].flatMap((way) =>
    guards.map(([along, sizeM]) => {
      const [x, z] = siteLocalPoint(site, way * along, -10.7);
      return { x, z, angle: site.angle, sizeM };
    }),
  );
}

/** Keeps houses off the tracks. */
export const railwayReserves = oncePer((world: WorldLayout): readonly ReserveCircle[] => {
  const site = hohenzollernSite(world);
  if (!site) return [];
  const row = (from: number, to: number, stepM: number, r: number): ReserveCircle[] =>
    Array.from({ length: Math.floor((to - from) / stepM) + 1 }, (_, k) => {
      const [x, z] = siteLocalPoint(site, from + k * stepM, bandMiddleM);
      return { x, z, r, ohneHaeuser: true };
    });
  return [...row(-154, -134, 10, 18), ...row(170, eastPortal.back, 16, 22)];
});
