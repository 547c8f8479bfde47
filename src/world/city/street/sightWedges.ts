import type { WorldLayout } from "../../records";
import { landingStages } from "../river/promenades/landingStages";
import { isCologne } from "../sites/cologne";

/** Field of view from a place on the road. It widens to the circle of a site that riders are to see. */
export interface SightWedge {
  x: number;
  z: number;
  sx: number;
  sz: number;
  sr: number;
}

/** Places from which a view is kept free, in metres along the road from the viewpoint. */
const around = [-30, 0, 30];

/** Views to all sites that stand further along the road than the place from which they are looked at. */
export function siteSightWedges({ def, route, scenery }: WorldLayout): SightWedge[] {
  const sites = scenery.citySites();
  return (def.city?.sites ?? []).flatMap((spec, i) => {
    if (!spec.vor || sites[i].r <= 0) return [];
    const shown = sites.filter(({ kind, r }) => kind === spec.kind && r > 0);
    return around.flatMap((by) => {
      const { x, z } = route.pointAt(route.wrap(spec.at * route.length + by));
      return shown.map((site): SightWedge => ({ x, z, sx: site.x, sz: site.z, sr: site.r }));
    });
  });
}

/** Distance before a ship, along the road, from which it lies ahead of riders. */
const shipAheadM = { moored: 130, cruising: 300 } as const;
const shipRadiusM = 30;

/** Views between the trees of the river's bank: without them, riders would pass along the river and see no ship. */
export function shipSightWedges(world: WorldLayout): SightWedge[] {
  const { route, scenery } = world;
  const viewOf = (at: number, sx: number, sz: number): SightWedge => {
    const { x, z } = route.pointAt(route.wrap(at));
    return { x, z, sx, sz, sr: shipRadiusM };
  };
  return [
    ...(isCologne(world) ? landingStages(world) : []).flatMap(({ d, schiff }) =>
      around.map((by) => viewOf(d + by - shipAheadM.moored, schiff.x, schiff.z)),
    ),
    ...scenery
      .citySites()
      .filter(({ kind }) => kind === "ship")
      .map(({ at, x, z }) => viewOf(at - shipAheadM.cruising, x, z)),
  ];
}

export function inSightWedge(wedges: readonly SightWedge[], x: number, z: number, marginM: number): boolean {
  return wedges.some((wedge) => {
    const [vx, vz] = [wedge.sx - wedge.x, wedge.sz - wedge.z];
    const [px, pz] = [x - wedge.x, z - wedge.z];
    const length = Math.hypot(vx, vz);
    const along = (px * vx + pz * vz) / length;
    return along > 0 && along <= length && Math.abs(px * vz - pz * vx) / length < (wedge.sr * along) / length + marginM;
  });
}
