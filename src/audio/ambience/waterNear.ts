import type { WorldLayout } from "../../world/records";
import { headingPan } from "../ride/placement";
import type { SoundFrameState } from "../ride/soundFrame";
import type { WaterDistances } from "./ambienceScene";
import type { WaterKinds } from "./preloadSet";

const riverFromM = 60;
const onRoadM = 12;
const besideRoadM = 200;
/** Where a coast is farther than this, the sea is out of earshot. */
const coastEndsM = 1200;

const away = (water: { x: number; z: number }, x: number, z: number) =>
  Math.sqrt((water.x - x) ** 2 + (water.z - z) ** 2);

/** Where water is around a rider, and on which side it is heard. */
export class WaterNear {
  readonly distances: WaterDistances = { sea: Infinity, lake: Infinity, stream: Infinity, river: Infinity };
  seaPan = 0;
  lakePan = 0;
  readonly has: WaterKinds;
  readonly #layout: WorldLayout;

  constructor(layout: WorldLayout) {
    this.#layout = layout;
    const { field, lakes, coast, waterLevel } = layout;
    const widths = Array.from({ length: field.riverCount }, (_, river) => field.riverWidth(river));
    this.has = {
      sea: coast !== null || lakes.some(({ sea }) => sea),
      lake: waterLevel !== null || field.opt.ponds.length > 0 || lakes.some(({ sea }) => !sea),
      stream: widths.some((width) => width < riverFromM),
      river: widths.some((width) => width >= riverFromM),
    };
  }

  measure({ x, z, dirX, dirZ }: Pick<SoundFrameState, "x" | "z" | "dirX" | "dirZ">): void {
    const { distances } = this;
    distances.sea = distances.lake = distances.stream = distances.river = Infinity;
    const { field, lakes } = this.#layout;
    const river = field.riverCount > 0 ? field.riverAt(x, z) : undefined;
    if (river) {
      const width = field.riverWidth(river.river);
      distances[width >= riverFromM ? "river" : "stream"] = Math.max(0, river.d - width / 2);
    }
    const panTo = (dx: number, dz: number) => headingPan(dirX, dirZ, dx, dz);
    const take = (kind: "sea" | "lake", distanceM: number, dx: number, dz: number) => {
      if (distanceM >= distances[kind]) return;
      distances[kind] = distanceM;
      if (kind === "sea") this.seaPan = panTo(dx, dz);
      else this.lakePan = panTo(dx, dz);
    };
    for (const lake of lakes)
      take(lake.sea ? "sea" : "lake", Math.max(0, away(lake, x, z) - lake.r), lake.x - x, lake.z - z);
    for (const pond of field.opt.ponds) take("lake", Math.max(0, away(pond, x, z) - pond.r), pond.x - x, pond.z - z);
    this.#measureShore(x, z, take);
  }

  /** Measures the distance to a sea or lake that follows the whole road on one side. */
  #measureShore(
    x: number,
    z: number,
    take: (kind: "sea" | "lake", distanceM: number, dx: number, dz: number) => void,
  ): void {
    const { coast, waterLevel, def, route, index, field } = this.#layout;
    const lake = waterLevel !== null && route.loop ? def.lake : undefined;
    // Riders are on the road, or close by: a small search finds it without looking at everything around.
    const hit = coast || lake ? (index.nearest(x, z, onRoadM) ?? index.nearest(x, z, besideRoadM)) : undefined;
    if (!hit) return;
    const next = (hit.i + 1) % route.count;
    const [dx, dz] = [route.xs[next] - route.xs[hit.i], route.zs[next] - route.zs[hit.i]];
    const length = Math.sqrt(dx * dx + dz * dz) || 1;
    const [normalX, normalZ] = [-dz / length, dx / length];
    const side =
      (x - route.xs[hit.i] - dx * hit.t) * normalX + (z - route.zs[hit.i] - dz * hit.t) * normalZ >= 0 ? 1 : -1;
    const towards = (shoreSide: number) => (side === shoreSide ? -hit.d : hit.d);
    if (coast && coast.extra[hit.i] < coastEndsM) {
      take(
        "sea",
        Math.max(0, field.flatR + 8 + coast.extra[hit.i] + towards(coast.side)),
        normalX * coast.side * 100,
        normalZ * coast.side * 100,
      );
    }
    if (lake)
      take(
        "lake",
        Math.max(0, lake.shore + towards(field.insideSide)),
        normalX * field.insideSide * 100,
        normalZ * field.insideSide * 100,
      );
  }
}
