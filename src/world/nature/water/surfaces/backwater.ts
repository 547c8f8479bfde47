import { type RiverPath, riverSinkM } from "./riverRibbon";

/** Metres from the altitude of a river's path up to the water that a weir holds back: just over the weir's crest. */
const heldM = 0.65;
const fadeM = 100;
/** The step up in the water lies within the weir's own body: metres from its face upstream, and length of the step. */
const [stepFromM, stepM] = [0.5, 1.2];

/**
 * Returns the river's path with its water held back by a weir, or unchanged if the weir doesn't stand in this river.
 */
export function heldByWeir(path: RiverPath, weir: { x: number; z: number }): RiverPath {
  const { xs, zs, alts } = path;
  const last = xs.length - 1;
  const upstream = alts[0] >= alts[last] ? -1 : 1;
  // Sorted from the river's mouth to its source.
  const nodes = Array.from(xs, (x, k) => ({ x, z: zs[k], alt: alts[k] }));
  if (upstream < 0) nodes.reverse();
  const at = nodes.findIndex((from, k) => k < last && isBetween(from, nodes[k + 1], weir));
  if (at < 0) return path;
  const [from, to] = [nodes[at], nodes[at + 1]];
  const lengthM = Math.hypot(to.x - from.x, to.z - from.z);
  const weirM = Math.hypot(weir.x - from.x, weir.z - from.z);
  const along = (m: number, raisedM: number) => {
    const share = m / lengthM;
    return {
      x: from.x + (to.x - from.x) * share,
      z: from.z + (to.z - from.z) * share,
      alt: from.alt + (to.alt - from.alt) * share + raisedM,
    };
  };
  const mostM = heldM + riverSinkM;
  const held = [along(weirM + stepFromM, 0), along(weirM + stepFromM + stepM, mostM)];
  let awayM = -weirM;
  for (let k = at + 1; k <= last; k++) {
    const [before, node] = [nodes[k - 1], nodes[k]];
    awayM += Math.hypot(node.x - before.x, node.z - before.z);
    if (awayM > stepFromM + stepM) held.push({ ...node, alt: node.alt + mostM * Math.max(0, 1 - awayM / fadeM) });
  }
  const all = [...nodes.slice(0, at + 1), ...held];
  if (upstream < 0) all.reverse();
  return { xs: all.map(({ x }) => x), zs: all.map(({ z }) => z), alts: all.map(({ alt }) => alt) };
}

interface Place {
  x: number;
  z: number;
}

function isBetween(a: Place, b: Place, { x, z }: Place): boolean {
  const around = Math.hypot(x - a.x, z - a.z) + Math.hypot(x - b.x, z - b.z);
  return around - Math.hypot(b.x - a.x, b.z - a.z) < 0.01;
}
