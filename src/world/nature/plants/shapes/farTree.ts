import { type BufferGeometry, Vector3 } from "three";
import { surfaceKinds } from "../../../files/models/surfaceKinds";
import { addCrown, addFronds, addSkirts, bareRings, crownMarks, isCone, isPalm, type Sample } from "./farCrowns";
import { addTrunk, type Corner, Form } from "./farForm";
import { firstSnowMark } from "./sprays";

/** Number of skirts of boughs, one above the other, that a spruce or fir has: alone, and in a group. */
const skirts = { alone: 5, inGroup: 2 };
/** Number of limbs of a bare tree. Dead ones have nothing else, living ones also a haze of twigs around them. */
const limbs = { dead: 24, living: 12 };
/** With a smaller share of leaves a tree is bare. */
const leastLeaves = 0.1;

/**
 * Brightness of a wrapped crown against the leaves in its place. Twigs shade each other, but only where there are
 * shadows.
 */
const skinLight = { shaded: 0.9, unshaded: 1.02 };

/**
 * Makes the far form of a tree: its crown, wrapped in as few triangles as can be. It keeps its outline and its colours,
 * so that nobody sees the change. A bare tree keeps its trunk and some limbs. `isWintry`: rimed leaves and living twigs
 * let the sky through.
 */
export function farTreeGeometry(like: BufferGeometry, hasShadows = true, isWintry = false): BufferGeometry {
  const { position, normal, color, aLeaf, aSurf, aWind } = like.attributes;
  const isWood = (i: number) => aSurf.getX(i) === surfaceKinds.rinde || aSurf.getX(i) === surfaceKinds.holz;
  const crown: Sample[] = [];
  const wood: Vector3[] = [];
  let [leaves, windBase] = [0, 0];
  const sizes = triangleSizes(position);
  const leastSize =
    (0.15 * sizes.reduce((sum, size, i) => sum + (isWood(3 * i) ? 0 : size), 0)) /
    Math.max(1, sizes.filter((_, i) => !isWood(3 * i)).length);
  for (let i = 0; i < position.count; i++) {
    const at = new Vector3().fromBufferAttribute(position, i);
    // `aLeaf` is higher than 1 for sprays, and highest for snow.
    const isSnow = aLeaf.getX(i) >= firstSnowMark;
    const leaf = isSnow ? 0 : Math.min(1, aLeaf.getX(i));
    leaves += leaf;
    if (aWind.getX(i) > 0) windBase = at.y - aWind.getX(i);
    if (isWood(i)) wood.push(at);
    else
      crown.push({
        isSmall: sizes[Math.floor(i / 3)] < leastSize,
        at,
        color: [color.getX(i), color.getY(i), color.getZ(i)],
        leaf,
        isSnow,
        normal: new Vector3().fromBufferAttribute(normal, i),
      });
  }
  const form = new Form(windBase);
  if (leaves < leastLeaves * position.count) {
    const stems = wood.length > 0 ? wood : crown.map(({ at }) => at);
    const top = stems.reduce((highest, at) => (at.y > highest.y ? at : highest));
    // The trunk ends below the top, as twigs carry the outline: with trunks up to their tops, a wood would be stakes.
    // Only a dead spruce is one.
    const isStake = stems.every(({ x, z }) => Math.hypot(x, z) < 0.3 * top.y);
    addTrunk(form, stems, top.clone().multiplyScalar(isStake ? 0.95 : 0.62), like, 0.1);
    addLimbs(form, like.attributes, top, isWintry ? limbs.living : limbs.dead);
    if (isWintry)
      addCrown(form, twigsOf(like.attributes, top.y), { light: 1, leaf: crownMarks.bare, rings: bareRings });
    return form.geometry();
  }
  const feet = separateFeet(
    wood,
    crown.reduce((most, { at }) => Math.max(most, at.y), 0),
  );
  if (feet.length > 1) {
    const nearest = (at: Vector3) =>
      feet.reduce((best, foot) =>
        Math.hypot(foot.x - at.x, foot.z - at.z) < Math.hypot(best.x - at.x, best.z - at.z) ? foot : best,
      );
    for (const foot of feet)
      addSkirts(
        form,
        crown.filter(({ at }) => nearest(at) === foot),
        skirts.inGroup,
      );
    return form.geometry();
  }
  const look = {
    light: hasShadows ? skinLight.shaded : skinLight.unshaded,
    leaf: isWintry ? crownMarks.rimed : undefined,
  };
  addTrunk(
    form,
    wood,
    isPalm(crown, wood)
      ? addFronds(form, crown)
      : isCone(crown)
        ? addSkirts(form, crown, skirts.alone)
        : addCrown(
            form,
            crown.filter(({ isSmall }) => !isSmall),
            look,
          ),
    like,
  );
  return form.geometry();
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
    if (
      at.y < 0.01 * heightM &&
      feet.length < 3 &&
      feet.every((foot) => Math.hypot(foot.x - at.x, foot.z - at.z) > 0.18 * heightM)
    )
      feet.push(at);
  }
  return feet;
}

/** Returns all corners of a bare tree that lie high enough to be twigs. */
function twigsOf({ position, color }: BufferGeometry["attributes"], topM: number): Sample[] {
  return Array.from({ length: position.count }, (_, i): Sample => ({
    at: new Vector3().fromBufferAttribute(position, i),
    color: [color.getX(i), color.getY(i), color.getZ(i)],
    leaf: 0,
    isSmall: false,
    isSnow: false,
  })).filter(({ at }) => at.y > 0.4 * topM);
}

/** Adds limbs, from the trunk to what stands out furthest on each side. */
function addLimbs(form: Form, { position, color }: BufferGeometry["attributes"], top: Vector3, limbs: number): void {
  const all = Array.from({ length: position.count }, (_, i) => ({
    at: new Vector3().fromBufferAttribute(position, i),
    color: [color.getX(i), color.getY(i), color.getZ(i)],
  }));
  const axisAt = (y: number) => top.clone().multiplyScalar(y / top.y);
  for (let limb = 0; limb < limbs; limb++) {
    const [turn, level] = [limb * 2.4, (0.2 + (0.78 * limb) / limbs) * top.y];
    const heading = new Vector3(Math.cos(turn), 0, Math.sin(turn));
    const reachOf = ({ at }: { at: Vector3 }) => {
      const out = at.clone().sub(axisAt(level));
      return out.dot(heading) - 1.5 * Math.abs(out.y) - 0.5 * Math.abs(out.x * heading.z - out.z * heading.x);
    };
    const tip = all.reduce((best, one) => (reachOf(one) > reachOf(best) ? one : best));
    const from = axisAt(Math.max(0.2 * top.y, tip.at.y - 0.7 * tip.at.distanceTo(axisAt(tip.at.y))));
    const aside = new Vector3(-heading.z, 0.5, heading.x).setLength(0.019 * top.y);
    const corner = (at: Vector3): Corner => ({ at, normal: heading, color: tip.color, leaf: 0 });
    const [left, right, end] = [corner(from.clone().add(aside)), corner(from.clone().sub(aside)), corner(tip.at)];
    form.add(left, right, end);
  }
}
