import { type BufferGeometry, Vector3 } from "three";
import { surfaceKinds } from "../../../files/models/surfaceKinds";
import { thinningHash } from "../layer/thinning";
import { plantGeometry } from "./plantParts";
import { firstSnowMark } from "./sprays";

/** Of the crown's skin: rings between its foot and its top, and corners of each. A wood has ten thousand trees beyond 150 m, so each triangle counts. */
const rings = [0.12, 0.52, 0.9];
const corners = 5;
const trunkSides = 3;
/** Spruces and firs are skirts of boughs, one above the other. */
const skirts = { alone: 5, inGroup: 2 };
const boughs = 6;
/** Share of its height that a tree reaches into the ground: far ground is coarse, and on slopes it would hang in the air. */
const sunkShare = 0.08;
const limbs = 16;
const fronds = 11;
/** Dead ones, around the trunk. */
const hanging = 4;
/** With a smaller share of leaves a tree is bare. */
const leastLeaves = 0.1;

/** Of a tree with its leaves at the ends of bare limbs. */
const tufts = 7;

interface Sample {
  at: Vector3;
  /** Candles and apples have many corners, but in the distance nobody sees them. */
  isSmall: boolean;
  outM: number;
  turn: number;
  color: readonly number[];
  leaf: number;
  isSnow: boolean;
}

/** How light a closed skin is against the leaves in its place. Twigs shade each other, but only where there are shadows. */
const skinLight = { shaded: 0.9, unshaded: 1.25 };

/** A tree's crown, wrapped in as few triangles as can be: with its outline and its colours nobody sees the change. A bare tree keeps its trunk and some limbs. */
export function farTreeGeometry(like: BufferGeometry, hasShadows = true): BufferGeometry {
  const { position, color, aLeaf, aSurf, aWind } = like.attributes;
  const isWood = (i: number) => aSurf.getX(i) === surfaceKinds.rinde || aSurf.getX(i) === surfaceKinds.holz;
  const crown: Sample[] = [];
  const wood: Vector3[] = [];
  let [leaves, windBase] = [0, 0];
  const sizes = triangleSizes(position);
  const leastSize = 0.15 * sizes.reduce((sum, size, i) => sum + (isWood(3 * i) ? 0 : size), 0) / Math.max(1, sizes.filter((_, i) => !isWood(3 * i)).length);
  for (let i = 0; i < position.count; i++) {
    const at = new Vector3().fromBufferAttribute(position, i);
    // Marks of sprays are higher, and those of snow highest.
    const isSnow = aLeaf.getX(i) >= firstSnowMark;
    const leaf = isSnow ? 0 : Math.min(1, aLeaf.getX(i));
    leaves += leaf;
    if (aWind.getX(i) > 0) windBase = at.y - aWind.getX(i);
    if (isWood(i)) wood.push(at);
    else crown.push({ isSmall: sizes[Math.floor(i / 3)] < leastSize, at, outM: 0, turn: 0, color: [color.getX(i), color.getY(i), color.getZ(i)], leaf, isSnow });
  }
  const form = new Form(windBase);
  if (leaves < leastLeaves * position.count) {
    const stems = wood.length > 0 ? wood : crown.map(({ at }) => at);
    const top = stems.reduce((highest, at) => at.y > highest.y ? at : highest);
    // Twigs carry its outline: with a trunk up to its top, a wood would be stakes.
    addTrunk(form, stems, top.clone().multiplyScalar(0.62), like, 0.1);
    addLimbs(form, like.attributes, top);
    return form.geometry();
  }
  const feet = separateFeet(wood, crown.reduce((most, { at }) => Math.max(most, at.y), 0));
  if (feet.length > 1) {
    const nearest = (at: Vector3) => feet.reduce((best, foot) => Math.hypot(foot.x - at.x, foot.z - at.z) < Math.hypot(best.x - at.x, best.z - at.z) ? foot : best);
    for (const foot of feet) addSkirts(form, crown.filter(({ at }) => nearest(at) === foot), skirts.inGroup);
    return form.geometry();
  }
  addTrunk(form, wood, isPalm(crown) ? addFronds(form, crown) : isCone(crown) ? addSkirts(form, crown, skirts.alone) : addCrown(form, crown.filter(({ isSmall }) => !isSmall), hasShadows ? skinLight.shaded : skinLight.unshaded), like);
  return form.geometry();
}

/** A Joshua tree and its like: a ball of leaves at the end of each limb, and the sky between them. */
export function farForkedGeometry(like: BufferGeometry): BufferGeometry {
  const { position, color, aSurf } = like.attributes;
  const [leaves, wood]: [Tuft[], Vector3[]] = [[], []];
  for (let i = 0; i < position.count; i += 3) {
    const corners = [0, 1, 2].map((k) => new Vector3().fromBufferAttribute(position, i + k));
    if (aSurf.getX(i) === surfaceKinds.rinde) wood.push(...corners);
    else leaves.push({ at: corners[0].clone().add(corners[1]).add(corners[2]).divideScalar(3), color: [color.getX(i), color.getY(i), color.getZ(i)] });
  }
  const form = new Form(0);
  const trunkTop = new Vector3(0, 0.45 * leaves.reduce((most, { at }) => Math.max(most, at.y), 0), 0);
  addTrunk(form, wood, trunkTop, like, 0.8);
  const bark = barkOf(like);
  for (const own of gathered(leaves, tufts)) {
    const middle = own.reduce((sum, { at }) => sum.add(at), new Vector3()).divideScalar(own.length);
    const radiusM = 1.6 * own.reduce((sum, { at }) => sum + at.distanceTo(middle), 0) / own.length;
    const shade = [0, 1, 2].map((channel) => own.reduce((sum, one) => sum + one.color[channel], 0) / own.length);
    addBall(form, middle, radiusM, shade);
    addLimb(form, trunkTop, middle, bark);
  }
  return form.geometry();
}

interface Tuft { at: Vector3; color: readonly number[] }

/** In so many groups of neighbours. */
function gathered(all: readonly Tuft[], most: number): Tuft[][] {
  const middles = [all[0].at.clone()];
  const nearest = (at: Vector3) => middles.reduce((best, middle, i) => middle.distanceToSquared(at) < middles[best].distanceToSquared(at) ? i : best, 0);
  const awayM = ({ at }: Tuft) => at.distanceTo(middles[nearest(at)]);
  while (middles.length < most) middles.push(all.reduce((best, one) => awayM(one) > awayM(best) ? one : best).at.clone());
  let groups: Tuft[][] = [];
  for (let round = 0; round < 5; round++) {
    groups = middles.map(() => []);
    for (const one of all) groups[nearest(one.at)].push(one);
    groups.forEach((own, i) => { if (own.length > 0) middles[i] = own.reduce((sum, { at }) => sum.add(at), new Vector3()).divideScalar(own.length); });
  }
  return groups.filter(({ length }) => length > 0);
}

function addBall(form: Form, middle: Vector3, radiusM: number, color: readonly number[]): void {
  const corner = (x: number, y: number, z: number): Corner => {
    const normal = new Vector3(x, y, z);
    return { at: normal.clone().multiplyScalar(radiusM).add(middle), normal, color: color.map((value) => value * (1 + 0.25 * y)), leaf: 1 };
  };
  const rim = [0, 1, 2, 3].map((i) => corner(Math.cos(i * Math.PI / 2 + middle.x), 0, Math.sin(i * Math.PI / 2 + middle.x)));
  rim.forEach((here, i) => {
    const next = rim[(i + 1) % 4];
    form.add(corner(0, 1, 0), next, here);
    form.add(corner(0, -1, 0), here, next);
  });
}

function addLimb(form: Form, from: Vector3, to: Vector3, color: readonly number[]): void {
  const along = to.clone().sub(from);
  const normal = new Vector3(along.x, 0, along.z).normalize();
  const aside = new Vector3(-normal.z, 0.4, normal.x).setLength(0.035 * along.length() + 0.05);
  const corner = (at: Vector3): Corner => ({ at, normal, color, leaf: 0 });
  form.add(corner(from.clone().add(aside)), corner(from.clone().sub(aside)), corner(to));
}

function triangleSizes(position: BufferGeometry["attributes"][string]): number[] {
  const [a, b, c] = [new Vector3(), new Vector3(), new Vector3()];
  return Array.from({ length: position.count / 3 }, (_, i) => {
    [a, b, c].forEach((corner, k) => corner.fromBufferAttribute(position, 3 * i + k));
    return b.sub(a).cross(c.sub(a)).length();
  });
}

/** Where the trees of a group stand; three at most. */
function separateFeet(wood: readonly Vector3[], heightM: number): Vector3[] {
  const feet: Vector3[] = [];
  for (const at of wood) {
    if (at.y < 0.01 * heightM && feet.length < 3 && feet.every((foot) => Math.hypot(foot.x - at.x, foot.z - at.z) > 0.18 * heightM)) feet.push(at);
  }
  return feet;
}

/** What a crown is like at any height and to any side. */
function crownOf(crown: readonly Sample[], skin = 0.86) {
  const [low, high] = [Math.min(...crown.map(({ at }) => at.y)), Math.max(...crown.map(({ at }) => at.y))];
  const middle = crown.reduce((sum, { at }) => sum.add(at), new Vector3()).divideScalar(crown.length);
  for (const sample of crown) {
    sample.outM = Math.hypot(sample.at.x - middle.x, sample.at.z - middle.z);
    sample.turn = Math.atan2(sample.at.z - middle.z, sample.at.x - middle.x);
  }
  const heightM = high - low;
  const corner = (share: number, turn?: number): Corner => {
    const y = low + share * heightM;
    const level = crown.filter(({ at }) => Math.abs(at.y - y) < 0.15 * heightM);
    const near = turn === undefined ? level : level.filter((sample) => Math.cos(sample.turn - turn) > 0.75);
    const seen = near.length > 0 ? near : level.length > 0 ? level : crown;
    const out = turn === undefined ? 0 : skinOf(seen, skin);
    const mean = (of: (sample: Sample) => number) => seen.reduce((sum, sample) => sum + of(sample), 0) / seen.length;
    // Partly from one place, or snow and shade would mix into one grey.
    const own = seen[Math.floor(seen.length * 0.6)];
    return {
      at: new Vector3(middle.x + Math.cos(turn ?? 0) * out, y, middle.z + Math.sin(turn ?? 0) * out), normal: new Vector3(),
      leaf: mean(({ leaf }) => leaf), color: [0, 1, 2].map((channel) => 0.6 * mean((sample) => Math.sqrt(sample.color[channel])) ** 2 + 0.4 * own.color[channel]),
    };
  };
  return { low, heightM, middle, corner };
}

/** Nothing else has its leaves only at the top of a tall trunk. */
function isPalm(crown: readonly Sample[]): boolean {
  const { low, heightM } = crownOf(crown);
  return low > 0.65 * (low + heightM);
}

/** Gives the place where the trunk ends in them. */
function addFronds(form: Form, crown: readonly Sample[]): Vector3 {
  const { low, heightM, middle, corner } = crownOf(crown, 0.95);
  const hub = middle.setY(low + 0.85 * heightM);
  for (let i = 0; i < fronds; i++) {
    const turn = i / fronds * 2 * Math.PI;
    const out = new Vector3(Math.cos(turn), 0, Math.sin(turn));
    const { color } = corner(0.6, turn);
    const frond = (away: number, up: number, aside: number): Corner => ({
      at: hub.clone().addScaledVector(out, away * heightM).add(new Vector3(-out.z, 0, out.x).multiplyScalar(aside * heightM)).setY(low + up * heightM),
      normal: out.clone().setY(1.5).normalize(), color, leaf: 0,
    });
    const reach = corner(0.5, turn).at.setY(hub.y).distanceTo(hub) / heightM;
    const [left, right] = [frond(0.5 * reach, 1, -0.19), frond(0.5 * reach, i % 2 ? 0.8 : 1, 0.19)];
    // Wound to be lit as seen from the ground.
    form.add(frond(0, 0.85, 0), right, left);
    form.add(frond(reach, i % 2 ? 0.1 : 0.5, 0), left, right);
  }
  const { color } = corner(0.15);
  for (let i = 0; i < hanging; i++) {
    const ends = [i, i + 1].map((side): Corner => {
      const out = new Vector3(Math.cos(side / hanging * 2 * Math.PI), 0, Math.sin(side / hanging * 2 * Math.PI));
      return { at: hub.clone().addScaledVector(out, 0.3 * heightM).setY(low + 0.1 * heightM), normal: out, color, leaf: 0 };
    });
    form.add({ at: hub, normal: ends[0].normal, color, leaf: 0 }, ends[1], ends[0]);
  }
  return hub;
}

/** Wide at its foot and narrow at its top. */
function isCone(crown: readonly Sample[]): boolean {
  const { corner, middle } = crownOf(crown);
  const radiusAt = (share: number) => [0, 1, 2, 3].reduce((sum, turn) => sum + corner(share, turn * Math.PI / 2).at.setY(middle.y).distanceTo(middle), 0);
  return radiusAt(0.82) < 0.55 * radiusAt(0.15);
}

/** Gives the place where the trunk ends in it. */
function addSkirts(form: Form, all: readonly Sample[], count: number): Vector3 {
  // Needles and snow each keep their colour: mixed, they would be a grey cone.
  const crown = all.filter(({ isSnow }) => !isSnow);
  const snow = meanColour(all.filter(({ isSnow }) => isSnow));
  const { low, heightM, middle, corner } = crownOf(crown);
  const sunkM = sunkShare * heightM;
  for (let skirt = 0; skirt < count; skirt++) {
    const [foot, top] = [skirt / count, Math.min(1, (skirt + 1.75) / count)];
    const tip = corner(top);
    const rim = Array.from({ length: boughs }, (_, i) => {
      const turn = (i + 0.37 * skirt) / boughs * 2 * Math.PI;
      const bough = corner(foot + 0.04, turn);
      const reach = (i % 2 ? 0.82 : 1.16) + 0.16 * thinningHash(7.3 * i + middle.x, 3.1 * skirt);
      bough.at.set(middle.x + (bough.at.x - middle.x) * reach, low + foot * heightM - (skirt === 0 ? sunkM : 0.05 * (i % 2 ? 0 : 1) * heightM), middle.z + (bough.at.z - middle.z) * reach);
      bough.normal.set(Math.cos(turn), 0.45, Math.sin(turn)).normalize();
      return bough;
    });
    // Dark below the next one.
    const shade = skirt === count - 1 ? 1 : 0.6;
    rim.forEach((here, i) => {
      const next = rim[(i + 1) % boughs];
      form.add({ ...tip, normal: here.normal, color: tip.color.map((value) => shade * value) }, next, here);
      if (snow) addSnow(form, snow, tip.at, here, next);
    });
  }
  return middle.setY(low + 0.4 * heightM);
}

function meanColour(samples: readonly Sample[]): readonly number[] | undefined {
  return samples.length > 0 ? [0, 1, 2].map((channel) => samples.reduce((sum, { color }) => sum + color[channel], 0) / samples.length) : undefined;
}

/** A cushion that hangs over the end of a bough. */
function addSnow(form: Form, color: readonly number[], tip: Vector3, bough: Corner, next: Corner): void {
  const { x, z } = bough.normal;
  const normal = new Vector3(0.6 * x, 0.8, 0.6 * z).normalize();
  const wideM = (0.42 + 0.3 * thinningHash(bough.at.x, bough.at.y)) * bough.at.distanceTo(next.at);
  const end = bough.at.clone().addScaledVector(bough.normal, 0.12 * wideM);
  const corner = (at: Vector3, mark: number): Corner => ({ at, normal, color, leaf: firstSnowMark + mark });
  form.add(corner(end.clone().lerp(tip, 0.36).addScaledVector(bough.normal, 0.25 * wideM), 0), ...([1, -1] as const).map((side, i) => corner(end.clone().add(new Vector3(-z, 0, x).multiplyScalar(side * wideM)), 1 + i)) as [Corner, Corner]);
}

/** Gives the place where the trunk ends in it. */
function addCrown(form: Form, crown: readonly Sample[], light: number): Vector3 {
  const { low, heightM, middle, corner: bright } = crownOf(crown, 0.91);
  const corner = (share: number, turn?: number): Corner => {
    const own = bright(share, turn);
    return { ...own, color: own.color.map((value) => value * (light - 0.05 * share)) };
  };
  const levels = rings.map((share, ring) => Array.from({ length: corners }, (_, i) => corner(share, (i + ring / 2) / corners * 2 * Math.PI)));
  // Dents, for an outline that isn't ruled.
  levels.forEach((level, ring) => level.forEach(({ at }, i) => { at.lerp(middle.clone().setY(at.y), 0.4 * thinningHash(7.3 * i + at.x, 3.1 * ring + at.z) - 0.16); }));
  const ends = [corner(0), corner(1)] as const;
  const outOf = (ring: number) => ring < 0 || ring === rings.length ? 0 : levels[ring].reduce((sum, { at }) => sum + Math.hypot(at.x - middle.x, at.z - middle.z), 0) / corners;
  levels.forEach((level, ring) => {
    const slope = (outOf(ring - 1) - outOf(ring + 1)) / (heightM * ((rings[ring + 1] ?? 1) - (rings[ring - 1] ?? 0)));
    for (const { at, normal } of level) normal.set(at.x - middle.x, 0, at.z - middle.z).normalize().setY(slope).normalize();
  });
  // Each triangle has an end of its own, turned its way: one that looks up would be lit as a lid.
  const endBeside = (end: Corner, { normal }: Corner): Corner => ({ ...end, normal });
  const [first, last] = [levels[0], levels[rings.length - 1]];
  for (let i = 0; i < corners; i++) {
    const next = (i + 1) % corners;
    form.add(endBeside(ends[0], first[i]), first[i], first[next]);
    form.add(endBeside(ends[1], last[i]), last[next], last[i]);
    for (let ring = 1; ring < rings.length; ring++) {
      const [below, above] = [levels[ring - 1], levels[ring]];
      form.add(below[i], above[i], below[next]);
      form.add(below[next], above[i], above[next]);
    }
  }
  return middle.setY(low + 0.4 * heightM);
}

/** Single leaves stand out further, and would make a balloon of the crown. */
function skinOf(samples: readonly Sample[], share: number): number {
  const outwards = samples.map(({ outM }) => outM).sort((a, b) => a - b);
  return outwards[Math.floor(share * (outwards.length - 1))];
}

interface Corner {
  at: Vector3;
  normal: Vector3;
  color: readonly number[];
  leaf: number;
}

class Form {
  readonly #corners: Corner[] = [];

  constructor(readonly windBase: number) {}

  add(...triangle: [Corner, Corner, Corner]): void { this.#corners.push(...triangle); }

  geometry(): BufferGeometry {
    const all = this.#corners;
    return plantGeometry(
      Float32Array.from(all.flatMap(({ at }) => at.toArray())), Float32Array.from(all.flatMap(({ normal }) => normal.toArray())),
      Float32Array.from(all.flatMap(({ color }) => color)), Float32Array.from(all, ({ at }) => Math.max(0, at.y - this.windBase)), Float32Array.from(all, ({ leaf }) => leaf));
  }
}

/** The mean of all bark. */
function barkOf({ attributes: { color, aSurf } }: BufferGeometry): readonly number[] {
  const sum = [0, 0, 0];
  let count = 0;
  for (let i = 0; i < color.count; i++) {
    if (aSurf.getX(i) !== surfaceKinds.rinde) continue;
    count++;
    sum.forEach((_, channel) => { sum[channel] += color.getComponent(i, channel); });
  }
  return sum.map((value) => value / Math.max(1, count));
}

function addTrunk(form: Form, wood: readonly Vector3[], end: Vector3, like: BufferGeometry, thin = 0.3): void {
  const foot = wood.filter(({ y }) => y < 0.12 * end.y);
  if (foot.length === 0) return;
  const middle = foot.reduce((sum, at) => sum.add(at), new Vector3()).divideScalar(foot.length).setY(-sunkShare * end.y);
  // Above its thick foot.
  const radiusM = 0.95 * foot.reduce((sum, at) => sum + Math.hypot(at.x - middle.x, at.z - middle.z), 0) / foot.length;
  const bark = barkOf(like);
  const corner = (side: number, from: Vector3): Corner => {
    const normal = new Vector3(Math.cos(side / trunkSides * 2 * Math.PI), 0, Math.sin(side / trunkSides * 2 * Math.PI));
    return { at: normal.clone().multiplyScalar(from === end ? thin * radiusM : radiusM).add(from), normal, color: bark, leaf: 0 };
  };
  for (let side = 0; side < trunkSides; side++) {
    form.add(corner(side, middle), corner(side, end), corner(side + 1, middle));
    form.add(corner(side + 1, middle), corner(side, end), corner(side + 1, end));
  }
}

/** From the trunk to what stands out furthest on each side. */
function addLimbs(form: Form, { position, color }: BufferGeometry["attributes"], top: Vector3): void {
  const all = Array.from({ length: position.count }, (_, i) => ({ at: new Vector3().fromBufferAttribute(position, i), color: [color.getX(i), color.getY(i), color.getZ(i)] }));
  const axisAt = (y: number) => top.clone().multiplyScalar(y / top.y);
  for (let limb = 0; limb < limbs; limb++) {
    const [turn, level] = [limb * 2.4, (0.2 + 0.78 * limb / limbs) * top.y];
    const heading = new Vector3(Math.cos(turn), 0, Math.sin(turn));
    const reachOf = ({ at }: { at: Vector3 }) => { const out = at.clone().sub(axisAt(level)); return out.dot(heading) - 1.5 * Math.abs(out.y) - 0.5 * Math.abs(out.x * heading.z - out.z * heading.x); };
    const tip = all.reduce((best, one) => reachOf(one) > reachOf(best) ? one : best);
    const from = axisAt(Math.max(0.2 * top.y, tip.at.y - 0.7 * tip.at.distanceTo(axisAt(tip.at.y))));
    const aside = new Vector3(-heading.z, 0.5, heading.x).setLength(0.019 * top.y);
    const corner = (at: Vector3): Corner => ({ at, normal: heading, color: tip.color, leaf: 0 });
    const [left, right, end] = [corner(from.clone().add(aside)), corner(from.clone().sub(aside)), corner(tip.at)];
    form.add(left, right, end);
    form.add(right, left, end);
  }
}
