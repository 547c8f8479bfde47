import { oncePer } from "../../../../core/oncePer";
import type { CitySite, WorldLayout } from "../../../records";

/** A way on the water, such as the river's middle through the whole town. */
export interface ShipLane {
  xs: Float64Array;
  zs: Float64Array;
  /** Altitudes of the water. */
  alts: Float64Array;
  /** Metres that the water rises per metre. */
  steigungen: Float64Array;
  /** Metres of each point from the lane's beginning. */
  s: Float64Array;
}

export interface LanePlace {
  x: number;
  z: number;
  alt: number;
  /** (cos, sin) is the direction in x and z. */
  kurs: number;
  /** How much the water rises in that direction, per metre. */
  steigung: number;
}

export const emptyPlace = (): LanePlace => ({ x: 0, z: 0, alt: 0, kurs: 0, steigung: 0 });

interface LaneNode {
  x: number;
  z: number;
  alt: number;
}

/** Where the lane changes from the northern river to the southern one, which look like one. */
const jointZ = -210;

/** Lane along the whole river. Null in towns without one. */
export const shipLane = oncePer(({ field }: Pick<WorldLayout, "field">): ShipLane | null => {
  const nodesOf = (river: number) => {
    const { xs, zs, alts } = field.riverPath(river);
    return Array.from(xs, (x, k): LaneNode => ({ x, z: zs[k], alt: alts[k] }));
  };
  if (field.riverCount === 0) return null;
  if (field.riverCount === 1) return laneOf(nodesOf(0));
  return laneOf([...nodesOf(0).filter(({ z }) => z < jointZ), ...nodesOf(1).filter(({ z }) => z >= jointZ)]);
});

/** A straight lane through a site in its direction, `reachM` metres to either side. */
export function siteLane(
  { field }: Pick<WorldLayout, "field">,
  { x, z, alt, angle }: Pick<CitySite, "x" | "z" | "alt" | "angle">,
  reachM: number,
): ShipLane {
  const stepM = 20;
  const steps = Math.ceil(reachM / stepM);
  return laneOf(
    Array.from({ length: 2 * steps + 1 }, (_, k) => {
      const along = (k - steps) * stepM;
      const place = { x: x + Math.cos(angle) * along, z: z + Math.sin(angle) * along };
      return { ...place, alt: field.riverAt(place.x, place.z)?.alt ?? alt - 7 };
    }),
  );
}

function laneOf(nodes: readonly LaneNode[]): ShipLane {
  let length = 0;
  const s = Float64Array.from(
    nodes,
    ({ x, z }, k) => (length += k > 0 ? Math.hypot(x - nodes[k - 1].x, z - nodes[k - 1].z) : 0),
  );
  const column = (name: keyof LaneNode) => Float64Array.from(nodes, (node) => node[name]);
  const alts = column("alt");
  // The slope is taken over a few nodes, as a hull evens out what is shorter.
  const steigungen = alts.map((_, k) => {
    const [before, after] = [Math.max(0, k - 2), Math.min(alts.length - 1, k + 2)];
    return (alts[after] - alts[before]) / (s[after] - s[before] || 1);
  });
  return { xs: column("x"), zs: column("z"), alts, steigungen, s };
}

export function laneLength({ s }: ShipLane): number {
  return s[s.length - 1];
}

/** Finds the place `arc` metres along the lane, moved `offset` metres to its left. Fills `out`. */
export function laneAt(
  { xs, zs, alts, steigungen, s }: ShipLane,
  arc: number,
  offset: number,
  out: LanePlace,
): LanePlace {
  let i = 0;
  let j = s.length - 1;
  while (j - i > 1) {
    const middle = (i + j) >> 1;
    if (s[middle] <= arc) i = middle;
    else j = middle;
  }
  const length = s[j] - s[i] || 1;
  const share = Math.min(1, Math.max(0, (arc - s[i]) / length));
  const dx = xs[j] - xs[i];
  const dz = zs[j] - zs[i];
  out.x = xs[i] + dx * share + (dz / length) * offset;
  out.z = zs[i] + dz * share - (dx / length) * offset;
  out.alt = alts[i] + (alts[j] - alts[i]) * share;
  out.kurs = Math.atan2(dz, dx);
  out.steigung = steigungen[i] + (steigungen[j] - steigungen[i]) * share;
  return out;
}
