import { Vector3 } from "three";
import { thinningHash } from "../layer/thinning";
import { type Corner, type Form, meanColour, middleOf, sunkShare } from "./farForm";
import { firstLightSprayMark, firstSnowMark } from "./sprays";

/**
 * Rings of corners around a far crown: the angle of each above the crown's middle, in radians. A wood has ten thousand
 * trees beyond 150 m, so each triangle counts.
 */
const fullRings = [-0.8, -0.05, 0.72];
export const bareRings = [-0.45, 0.45];
/** Corners of each ring. */
const corners = 5;
/** `aLeaf` of far crowns. The lower it is, the more of the sky is seen through them: see `leafPatterned`. */
export const crownMarks = { bare: 0.55, rimed: 0.74, open: 0.9, closed: 1 };
/** Crowns whose radius is a smaller share of their height are closed, such as those of poplars and cypresses. */
const slender = 0.17;
const boughs = 6;
const fronds = 13;
/**
 * Heights of the middle and the end of three neighbouring fronds, as shares of the crown's. They differ so that a palm
 * looks like a fountain, not like an umbrella.
 */
const arches = [
  [1, 0.62],
  [0.88, 0.1],
  [0.98, 0.36],
] as const;

/** A corner of a tree's leaves. */
export interface Sample {
  at: Vector3;
  /**
   * Whether it belongs to something small, such as an apple or a chestnut's blossom. Those have many corners, but in
   * the distance nobody sees them.
   */
  isSmall: boolean;
  color: readonly number[];
  leaf: number;
  isSnow: boolean;
  /** Direction by which it is lit. Twigs have none: they are lit by their place in the crown. */
  normal?: Vector3;
}

/** Measures a crown. `corner` tells its outline and its colour at any height and to any side. */
function crownOf(crown: readonly Sample[], skin = 0.86) {
  const [low, high] = [Math.min(...crown.map(({ at }) => at.y)), Math.max(...crown.map(({ at }) => at.y))];
  const middle = middleOf(crown.map(({ at }) => at));
  const around = crown.map((sample) => {
    const [x, z] = [sample.at.x - middle.x, sample.at.z - middle.z];
    return { ...sample, outM: Math.hypot(x, z), turn: Math.atan2(z, x) };
  });
  const heightM = high - low;
  const corner = (share: number, turn?: number): Corner => {
    const y = low + share * heightM;
    const level = around.filter(({ at }) => Math.abs(at.y - y) < 0.15 * heightM);
    const near = turn === undefined ? level : level.filter((sample) => Math.cos(sample.turn - turn) > 0.75);
    const seen = near.length > 0 ? near : level.length > 0 ? level : around;
    const out = turn === undefined ? 0 : skinOf(seen, skin);
    const mean = (of: (sample: Sample) => number) => seen.reduce((sum, sample) => sum + of(sample), 0) / seen.length;
    // A single place gives part of the colour: the mean alone would mix snow and shade into one grey.
    const own = seen[Math.floor(seen.length * 0.6)];
    return {
      at: new Vector3(middle.x + Math.cos(turn ?? 0) * out, y, middle.z + Math.sin(turn ?? 0) * out),
      normal: new Vector3(),
      leaf: mean(({ leaf }) => leaf),
      color: [0, 1, 2].map(
        (channel) => 0.6 * mean((sample) => Math.sqrt(sample.color[channel])) ** 2 + 0.4 * own.color[channel],
      ),
    };
  };
  return { low, heightM, middle, corner };
}

/**
 * Whether a tree is a palm: nothing else has its leaves only at the top of a tall trunk without limbs. Umbrella pines
 * have theirs as high, but on limbs.
 */
export function isPalm(crown: readonly Sample[], wood: readonly Vector3[]): boolean {
  const { low, heightM } = crownOf(crown);
  const limbs = wood.filter(({ y }) => y > low);
  return (
    low > 0.65 * (low + heightM) && limbs.every(({ x, z }) => Math.hypot(x - limbs[0].x, z - limbs[0].z) < 0.2 * low)
  );
}

/** Adds the fronds of a palm. Returns the place where the trunk ends in them. */
export function addFronds(form: Form, crown: readonly Sample[]): Vector3 {
  const { low, heightM, middle, corner } = crownOf(crown, 0.95);
  const hub = middle.setY(low + 0.85 * heightM);
  for (let i = 0; i < fronds; i++) {
    const turn = (i / fronds) * 2 * Math.PI;
    const out = new Vector3(Math.cos(turn), 0, Math.sin(turn));
    const { color } = corner(0.6, turn);
    // Fronds are marked as sprays, so that they look feathered.
    const frond = (away: number, up: number, aside: number, mark: number): Corner => ({
      at: hub
        .clone()
        .addScaledVector(out, away * heightM)
        .add(new Vector3(-out.z, 0, out.x).multiplyScalar(aside * heightM))
        .setY(low + up * heightM),
      normal: out.clone().setY(1.5).normalize(),
      color,
      leaf: firstLightSprayMark + mark,
    });
    const reach = corner(0.5, turn).at.setY(hub.y).distanceTo(hub) / heightM;
    const [middle, end] = arches[i % arches.length];
    const [left, right] = [frond(0.45 * reach, middle, -0.15, 1), frond(0.45 * reach, middle - 0.1, 0.15, 2)];
    // The front of each triangle looks up.
    form.add(frond(0, 0.85, 0, 0), right, left);
    form.add(frond(reach, end, 0, 0), left, right);
  }
  return hub;
}

/** Whether a crown is wide at its foot and narrow at its top. */
export function isCone(crown: readonly Sample[]): boolean {
  const { corner, middle } = crownOf(crown);
  const radiusAt = (share: number) =>
    [0, 1, 2, 3].reduce(
      (sum, turn) =>
        sum +
        corner(share, (turn * Math.PI) / 2)
          .at.setY(middle.y)
          .distanceTo(middle),
      0,
    );
  return radiusAt(0.82) < 0.55 * radiusAt(0.15);
}

/**
 * Adds the crown of a spruce or fir: skirts of boughs, one above the other. Returns the place where the trunk ends in
 * it.
 */
export function addSkirts(form: Form, all: readonly Sample[], count: number): Vector3 {
  // Needles and snow each keep their colour: mixed, they would be a grey cone.
  const crown = all.filter(({ isSnow }) => !isSnow);
  const white = all.filter(({ isSnow }) => isSnow);
  const snow = white.length > 0 ? meanColour(white) : undefined;
  const { low, heightM, middle, corner } = crownOf(crown);
  const sunkM = sunkShare * heightM;
  for (let skirt = 0; skirt < count; skirt++) {
    const [foot, top] = [skirt / count, Math.min(1, (skirt + 1.75) / count)];
    const tip = corner(top);
    const rim = Array.from({ length: boughs }, (_, i) => {
      const turn = ((i + 0.37 * skirt) / boughs) * 2 * Math.PI;
      const bough = corner(foot + 0.04, turn);
      const reach = (i % 2 ? 0.82 : 1.16) + 0.16 * thinningHash(7.3 * i + middle.x, 3.1 * skirt);
      bough.at.set(
        middle.x + (bough.at.x - middle.x) * reach,
        low + foot * heightM - (skirt === 0 ? sunkM : 0.05 * (i % 2 ? 0 : 1) * heightM),
        middle.z + (bough.at.z - middle.z) * reach,
      );
      bough.normal.set(Math.cos(turn), 0.45, Math.sin(turn)).normalize();
      return bough;
    });
    // Each skirt but the highest is dark at its top, below the next one.
    const shade = skirt === count - 1 ? 1 : 0.6;
    rim.forEach((here, i) => {
      const next = rim[(i + 1) % boughs];
      form.add({ ...tip, normal: here.normal, color: tip.color.map((value) => shade * value) }, next, here);
      if (snow) addSnow(form, snow, tip.at, here, next);
    });
  }
  return middle.setY(low + 0.4 * heightM);
}

/** Adds a cushion of snow that hangs over the end of a bough. */
function addSnow(form: Form, color: readonly number[], tip: Vector3, bough: Corner, next: Corner): void {
  const { x, z } = bough.normal;
  const normal = new Vector3(0.6 * x, 0.8, 0.6 * z).normalize();
  const wideM = (0.42 + 0.3 * thinningHash(bough.at.x, bough.at.y)) * bough.at.distanceTo(next.at);
  const end = bough.at.clone().addScaledVector(bough.normal, 0.12 * wideM);
  const corner = (at: Vector3, mark: number): Corner => ({ at, normal, color, leaf: firstSnowMark + mark });
  form.add(
    corner(
      end
        .clone()
        .lerp(tip, 0.36)
        .addScaledVector(bough.normal, 0.25 * wideM),
      0,
    ),
    ...(([1, -1] as const).map((side, i) =>
      corner(end.clone().add(new Vector3(-z, 0, x).multiplyScalar(side * wideM)), 1 + i),
    ) as [Corner, Corner]),
  );
}

export interface CrownLook {
  /** Brightness of the crown against that of its leaves. */
  light: number;
  /** One of `crownMarks`. If missing, it is that of a tree in summer. */
  leaf?: number;
  /** See `fullRings`. */
  rings?: readonly number[];
}

/** Wraps a crown in as few triangles as can be. Returns the place where the trunk ends in it. */
export function addCrown(
  form: Form,
  crown: readonly Sample[],
  { light, leaf: mark, rings = fullRings }: CrownLook,
): Vector3 {
  const { low, heightM, middle, corner: samples } = crownOf(crown);
  const centre = middle.clone().setY(low + 0.5 * heightM);
  const wideM =
    [0, 1, 2, 3].reduce(
      (sum, turn) =>
        sum +
        samples(0.5, (turn * Math.PI) / 2)
          .at.setY(middle.y)
          .distanceTo(middle),
      0,
    ) / 4;
  const stretch = new Vector3(wideM, 0.5 * heightM, wideM);
  const leaf = mark ?? (wideM < slender * heightM ? crownMarks.closed : crownMarks.open);
  // Leaves as seen from the crown's middle, after the crown was squeezed into a ball: so an egg, a column and a broad
  // crown are wrapped alike.
  const around = crown.map((sample) => {
    const at = sample.at.clone().sub(centre).divide(stretch);
    return { heading: at.clone().normalize(), outM: at.length(), normal: sample.normal };
  });
  const corner = (up: number, turn: number): Corner => {
    const heading = new Vector3(Math.cos(turn) * Math.cos(up), Math.sin(up), Math.sin(turn) * Math.cos(up));
    const own = around.filter((sample) => sample.heading.dot(heading) > 0.8);
    const out = own.length > 0 ? skinOf(own, 0.94) : 1;
    // Dents make the outline uneven.
    const dent = 1.08 - 0.2 * thinningHash(7.3 * turn + centre.x, 3.1 * up + centre.y);
    const at = heading
      .clone()
      .multiplyScalar(out * dent)
      .multiply(stretch)
      .add(centre);
    const share = (at.y - low) / heightM;
    const seen = samples(share, turn);
    // Takes the normals of the leaves. At the top of a column they look up as those of a ball do, but the wrapped
    // surface doesn't: lit by that, a tree would turn darker with the distance.
    const normal = own.reduce((sum, leaf) => (leaf.normal ? sum.add(leaf.normal) : sum), new Vector3());
    if (normal.dot(heading) <= 0.3 * own.length) normal.copy(heading).divide(stretch);
    return { at, normal: normal.normalize(), leaf, color: seen.color.map((value) => value * (light - 0.05 * share)) };
  };
  const levels = rings.map((up, ring) =>
    Array.from({ length: corners }, (_, i) => corner(up, ((i + ring / 2) / corners) * 2 * Math.PI)),
  );
  const ends = [-Math.PI / 2, Math.PI / 2].map((up) => corner(up, 0));
  // Each triangle has a copy of the end whose normal is turned towards it: one that looks up would be lit as a lid.
  const endBeside = (end: Corner, { normal }: Corner): Corner => ({
    ...end,
    normal: end.normal.clone().multiplyScalar(0.7).add(normal).normalize(),
  });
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

/**
 * Distance from the middle within which this share of the leaves lies. Single leaves stand out further, and would make
 * a balloon of the crown.
 */
function skinOf(samples: readonly { outM: number }[], share: number): number {
  const outwards = samples.map(({ outM }) => outM).sort((a, b) => a - b);
  return outwards[Math.floor(share * (outwards.length - 1))];
}
