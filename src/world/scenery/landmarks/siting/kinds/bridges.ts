import { clamp } from "../../../../../core/numbers";
import type { Steps } from "../../../../../core/steps";
import type { SitingContext } from "../sitingContext";
import { siteIsClear } from "../siteIsClear";
import type { PlacedLandmark } from "../placedLandmark";

const beyondSpanM = 10;
const rowM = 1.5;

/** Puts stone bridges where the road crosses its first rivers, `most` of them at most. */
export function* siteStoneBridges(context: SitingContext, most: number): Steps {
  const {
    length,
    placed,
    world: { bridges, def, route },
  } = context;
  const crossings = [...(def.river ? [def.river] : []), ...def.rivers]
    .flatMap(({ cross }) => (cross ? [cross.at * length] : []))
    .slice(0, most);
  for (const c of crossings) {
    yield;
    bridges.scan(c - 200, c + 200);
    const span = bridges.spansIn(c - 120, c + 120).find(([from, to]) => from - 30 <= c && c <= to + 30);
    if (!span) continue;
    const [from, to] = span;
    const at = route.wrap((from + to) / 2);
    const { x, z, alt: y } = route.pointAt(at);
    const spanM = to - from;
    const path = Array.from({ length: Math.floor((spanM + 2 * beyondSpanM + 1e-6) / rowM) + 1 }, (_, k) => {
      const road = context.sitePoint(from - beyondSpanM + k * rowM, 0);
      return [road.x - x, road.z - z, road.alt - y, road.dirX, road.dirZ, context.coarseHeightAt(road.x, road.z) - y];
    });
    const p = { sa: beyondSpanM, sb: spanM + beyondSpanM, piers: Math.max(1, Math.round(spanM / 22)), step: rowM };
    placed.push({ kind: "steinbruecke", x, y, z, yaw: 0, at, lat: 0, r: 0, path, p });
  }
}

/** Puts a weir upstream of the last stone bridge, in sight of it. */
export function* siteWeir(context: SitingContext): Steps {
  const {
    placed,
    world: { field },
  } = context;
  const bridge = placed.findLast(({ kind }) => kind === "steinbruecke");
  const hit = bridge && field.riverAt(bridge.x, bridge.z);
  if (!hit) return;
  const river = field.riverWidth(hit.river);
  const { xs, zs, alts } = field.riverPath(hit.river);
  const last = xs.length - 1;
  const fromBridge = (x: number, z: number) => Math.hypot(x - bridge.x, z - bridge.z);
  let k = 0;
  for (let i = 1; i <= last; i++) if (fromBridge(xs[i], zs[i]) < fromBridge(xs[k], zs[k])) k = i;
  const upstream = alts[Math.min(last, k + 2)] > alts[Math.max(0, k - 2)] ? 1 : -1;

  for (let j = k + upstream; j > 0 && j < last; j += upstream) {
    yield;
    const [dx, dz] = [xs[j + upstream] - xs[j], zs[j + upstream] - zs[j]];
    for (let tenth = 0; tenth < 10; tenth++) {
      const [x, z] = [xs[j] + (dx * tenth) / 10, zs[j] + (dz * tenth) / 10];
      const lat = fromBridge(x, z);
      if (lat < 110) continue;
      if (lat > 320) break;
      const water = context.roadDistanceAt(x, z) < river / 2 + 40 ? undefined : field.riverAt(x, z);
      if (!water || !siteIsClear(context, x, z, 2, { isWet: true, roadM: 30 })) continue;
      placed.push(weirAt(context, { x, z, at: bridge.at, lat, y: water.alt, yaw: Math.atan2(-dx, -dz) }, river));
      return;
    }
  }
}

function weirAt(
  context: SitingContext,
  place: Pick<PlacedLandmark, "x" | "y" | "z" | "yaw" | "at" | "lat">,
  river: number,
): PlacedLandmark {
  const { x, y, z, yaw } = place;
  const width = river + 14;
  const houseM = -width / 2 - 7;
  const bank = clamp(context.coarseHeightAt(x + Math.cos(yaw) * houseM, z - Math.sin(yaw) * houseM) - y, 0, 6);
  return { ...place, kind: "wehr", r: 0, p: { width, river, bank } };
}
