import { BufferAttribute, BufferGeometry } from "three";

export interface RiverPath {
  xs: ArrayLike<number>;
  zs: ArrayLike<number>;
  alts: ArrayLike<number>;
}

/** Metres from the altitudes of a river's path down to its water. */
export const riverSinkM = 0.15;
/** Metres from the altitudes of a river's path down to its flat bed, which is as wide as the river's `width`. */
const bedM = 1.6;
/**
 * The surface ends inside the banks, where they rise this many metres above the water: on rough ground, its edge must
 * not hang in the air.
 */
const hiddenM = 1.5;

export interface RiverBanks {
  width: number;
  /** Rise of the banks per metre. */
  bank: number;
}

/**
 * Builds the surface of a river: a ribbon that ends inside its banks and beyond both of its ends. `uv` counts metres
 * across and along it, downstream. Positions are relative to (x0, z0).
 */
export function riverRibbon(
  path: RiverPath,
  { width, bank }: RiverBanks,
  [x0, z0]: readonly [x: number, z: number],
): BufferGeometry {
  const shoreM = width / 2 + (bedM - riverSinkM) / bank;
  const half = shoreM + hiddenM / bank;
  const { xs, zs, alts } = lengthened(path, half);
  const nodes = xs.length;
  const downstream = alts[0] >= alts[nodes - 1] ? 1 : -1;
  const [position, uv, aFlow] = [3, 2, 2].map((size) => new Float32Array(2 * nodes * size));
  const index: number[] = [];
  let alongM = 0;
  for (let k = 0; k < nodes; k++) {
    const [tx, tz] = heading(xs, zs, Math.max(0, k - 1), Math.min(nodes - 1, k + 1));
    if (k > 0) alongM += Math.hypot(xs[k] - xs[k - 1], zs[k] - zs[k - 1]);
    for (const [side, out] of [-half, half].entries()) {
      const vertex = 2 * k + side;
      position.set([xs[k] - tz * out - x0, alts[k] - riverSinkM, zs[k] + tx * out - z0], 3 * vertex);
      uv.set([out * downstream, alongM * downstream], 2 * vertex);
      aFlow.set([tx * downstream, tz * downstream], 2 * vertex);
    }
    if (k > 0) index.push(2 * k - 2, 2 * k, 2 * k - 1, 2 * k, 2 * k + 1, 2 * k - 1);
  }
  const ribbon = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(position, 3))
    .setAttribute("uv", new BufferAttribute(uv, 2))
    .setAttribute("aFlow", new BufferAttribute(aFlow, 2))
    .setAttribute("aShore", new BufferAttribute(new Float32Array(2 * nodes).fill(shoreM), 1))
    .setIndex(index);
  ribbon.computeVertexNormals();
  ribbon.computeBoundingSphere();
  return ribbon;
}

/** Adds a node beyond each end of a path, at the same level. */
function lengthened({ xs, zs, alts }: RiverPath, byM: number): { xs: number[]; zs: number[]; alts: number[] } {
  const last = xs.length - 1;
  const [headX, headZ] = heading(xs, zs, 1, 0);
  const [footX, footZ] = heading(xs, zs, last - 1, last);
  return {
    xs: [xs[0] + headX * byM, ...Array.from(xs), xs[last] + footX * byM],
    zs: [zs[0] + headZ * byM, ...Array.from(zs), zs[last] + footZ * byM],
    alts: [alts[0], ...Array.from(alts), alts[last]],
  };
}

function heading(xs: ArrayLike<number>, zs: ArrayLike<number>, from: number, to: number): [x: number, z: number] {
  const length = Math.hypot(xs[to] - xs[from], zs[to] - zs[from]) || 1;
  return [(xs[to] - xs[from]) / length, (zs[to] - zs[from]) / length];
}

/** Altitude of the water near a place: the mean within 300 m, or else that of the nearest node. */
export function riverLevelNear({ xs, zs, alts }: RiverPath, x: number, z: number): number {
  let [sum, count, nearest, level] = [0, 0, Infinity, 0];
  for (let k = 0; k < xs.length; k += 2) {
    const away = Math.hypot(xs[k] - x, zs[k] - z);
    if (away < 300) {
      sum += alts[k];
      count++;
    }
    if (away < nearest) [nearest, level] = [away, alts[k]];
  }
  return (count > 0 ? sum / count : level) - riverSinkM;
}
