import { lerp } from "../../../../core/easing";
import { clamp } from "../../../../core/numbers";
import { oncePer } from "../../../../core/oncePer";
import type { CitySite, WorldLayout } from "../../../records";

/** A way on the water, such as the river's middle through the whole town. */
export interface ShipLane {
  xs: Float64Array;
  zs: Float64Array;
  /** Of the water. */
  alts: Float64Array;
  /** Metres from its beginning. */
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

interface LaneNode { x: number; z: number; alt: number }

/** Where the lane changes from the northern river to the southern one, which look like one. */
const jointZ = -210;
/** A hull evens out what is shorter. */
const levelledM = 25;

/** Of the whole river. None in towns without one. */
export const shipLane = oncePer(({ field }: Pick<WorldLayout, "field">): ShipLane | null => {
  const nodesOf = (river: number) => {
    const { xs, zs, alts } = field.riverPath(river);
    return Array.from(xs, (x, k): LaneNode => ({ x, z: zs[k], alt: alts[k] }));
  };
  if (field.riverCount === 0) return null;
  if (field.riverCount === 1) return laneOf(nodesOf(0));
  return laneOf([...nodesOf(0).filter(({ z }) => z < jointZ), ...nodesOf(1).filter(({ z }) => z >= jointZ)]);
});

/** Straight through a site in its direction, so far to either side. */
export function siteLane({ field }: Pick<WorldLayout, "field">, { x, z, alt, angle }: Pick<CitySite, "x" | "z" | "alt" | "angle">, reachM: number): ShipLane {
  const stepM = 20;
  const steps = Math.ceil(reachM / stepM);
  return laneOf(Array.from({ length: 2 * steps + 1 }, (_, k) => {
    const along = (k - steps) * stepM;
    const place = { x: x + Math.cos(angle) * along, z: z + Math.sin(angle) * along };
    return { ...place, alt: field.riverAt(place.x, place.z)?.alt ?? alt - 7 };
  }));
}

function laneOf(nodes: readonly LaneNode[]): ShipLane {
  let length = 0;
  const s = Float64Array.from(nodes, ({ x, z }, k) => length += k > 0 ? Math.hypot(x - nodes[k - 1].x, z - nodes[k - 1].z) : 0);
  const column = (name: keyof LaneNode) => Float64Array.from(nodes, (node) => node[name]);
  return { xs: column("x"), zs: column("z"), alts: column("alt"), s };
}

export function laneLength({ s }: ShipLane): number {
  return s[s.length - 1];
}

/** The place after so many metres, moved to the lane's left. Fills `out`. */
export function laneAt(lane: ShipLane, arc: number, offset: number, out: LanePlace): LanePlace {
  const { xs, zs } = lane;
  const i = segmentAt(lane, arc);
  const share = shareOf(lane, i, arc);
  const dx = xs[i + 1] - xs[i];
  const dz = zs[i + 1] - zs[i];
  const length = Math.hypot(dx, dz) || 1;
  out.x = xs[i] + dx * share + dz / length * offset;
  out.z = zs[i] + dz * share - dx / length * offset;
  out.alt = waterAt(lane, arc);
  out.kurs = Math.atan2(dz, dx);
  out.steigung = (waterAt(lane, arc + levelledM) - waterAt(lane, arc - levelledM)) / (2 * levelledM);
  return out;
}

/** Altitude of the water there. */
export function waterAt(lane: ShipLane, arc: number): number {
  const i = segmentAt(lane, arc);
  return lerp(lane.alts[i], lane.alts[i + 1], shareOf(lane, i, arc));
}

function segmentAt({ s }: ShipLane, arc: number): number {
  let i = 0;
  let j = s.length - 1;
  while (j - i > 1) {
    const middle = i + j >> 1;
    if (s[middle] <= arc) i = middle;
    else j = middle;
  }
  return i;
}

function shareOf({ s }: ShipLane, i: number, arc: number): number {
  return clamp((arc - s[i]) / (s[i + 1] - s[i] || 1), 0, 1);
}
