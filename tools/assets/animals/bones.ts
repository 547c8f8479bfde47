import { type Bone, type Reach, type Weights, weightsByDistance } from "../kit/skeleton";
import type { Point } from "../kit/vectors";
import { headOf, tailOf } from "./body";
import type { QuadrupedForm } from "./form";

/** A body with neck, head, jaw, ears and tail, and three bones in each leg: `fore_upper_l` down to `hind_hoof_r`. */
export function quadrupedBones(form: QuadrupedForm): Bone[] {
  return joints(form).map(({ name, parent, at }) => ({ name, parent, at }));
}

export function quadrupedWeights(positions: readonly number[], form: QuadrupedForm): Weights {
  const all = joints(form);
  return weightsByDistance(
    positions,
    all,
    all.map(({ name, reach }): Reach => ({ bone: name, ...reach })),
    0.06 * form.neck.to[0],
  );
}

/**
 * Hair moves with the corners of the skin around it: with shares of its own it would stand off a neck that bends down
 * to graze.
 */
export function maneWeights(positions: readonly number[], skin: readonly number[], form: QuadrupedForm): Weights {
  const names = joints(form).map(({ name }) => name);
  const below = quadrupedWeights(skin, form);
  const result: Weights = { joints: [], weights: [] };
  for (let i = 0; i < positions.length; i += 3) {
    const shares = names.map(() => 0);
    for (let vertex = 0; vertex < skin.length / 3; vertex++) {
      const squared = [0, 1, 2].reduce((sum, axis) => sum + (positions[i + axis] - skin[3 * vertex + axis]) ** 2, 1e-4);
      for (let slot = 4 * vertex; slot < 4 * vertex + 4; slot++)
        shares[below.joints[slot]] += squared ** -3 * below.weights[slot];
    }
    // The mane stays still when ears twitch.
    const strongest = shares
      .map((share, joint) => ({ share: names[joint].startsWith("ear") ? 0 : share, joint }))
      .sort((one, other) => other.share - one.share)
      .slice(0, 4);
    const total = strongest.reduce((sum, { share }) => sum + share, 0);
    result.joints.push(...strongest.map(({ share, joint }) => (share > 0 ? joint : 0)));
    result.weights.push(...strongest.map(({ share }) => share / total));
  }
  return result;
}

function joints(form: QuadrupedForm): (Bone & { reach: Omit<Reach, "bone"> })[] {
  const { trunk, neck, head, ears } = form;
  const { poll, at, nose } = headOf(form);
  const [rear, front] = [trunk[1], trunk.at(-2)!];
  const high = ([z, back, belly]: (typeof trunk)[number]): Point => [0, back * 0.62 + belly * 0.38, z];
  const from: Point = [0, ...neck.from];
  const half: Point = [0, (from[1] + poll[1]) / 2, (from[2] + poll[2]) / 2];
  const tail = tailOf(form);
  const width = Math.max(...trunk.map(([, , , wide]) => wide));
  const list: (Bone & { reach: Omit<Reach, "bone"> })[] = [
    { name: "body", at: high(rear), reach: { to: high(front), thickness: width * 0.95 } },
    { name: "neck", parent: "body", at: from, reach: { to: half, thickness: neck.radii[0] * 0.8 } },
    { name: "neck_top", parent: "neck", at: half, reach: { to: poll, thickness: neck.radii[1] * 0.8 } },
    { name: "head", parent: "neck_top", at: poll, reach: { to: nose, thickness: head.radii[0] * 0.9 } },
    {
      name: "jaw",
      parent: "head",
      at: at(0.4, -head.radii[0] * 0.9),
      reach: { to: at(0.95, -head.radii[1] * 1.1), thickness: 0.005 },
    },
    { name: "tail", parent: "body", at: tail[0], reach: { to: tail[1] } },
    { name: "tail_end", parent: "tail", at: tail[1], reach: { to: tail[2] } },
  ];
  for (const [side, way] of [
    ["l", 1],
    ["r", -1],
  ] as const) {
    const ear: Point = [way * head.radii[0] * 0.9, ...(at(0.04, head.radii[0] * 0.5).slice(1) as [number, number])];
    list.push({
      name: `ear_${side}`,
      parent: "head",
      at: ear,
      reach: { to: [ear[0] + way * ears.length * Math.cos(ears.up), ear[1] + ears.length * Math.sin(ears.up), ear[2]] },
    });
    for (const [name, { x, top, knee, ankle, radii }] of [
      ["fore", form.fore],
      ["hind", form.hind],
    ] as const) {
      const [upper, lower, hoof] = [top, knee, ankle].map(([y, z]): Point => [way * x, y, z]);
      list.push(
        { name: `${name}_upper_${side}`, parent: "body", at: upper, reach: { to: lower, thickness: radii[0] } },
        {
          name: `${name}_lower_${side}`,
          parent: `${name}_upper_${side}`,
          at: lower,
          reach: { to: hoof, thickness: radii[2] },
        },
        {
          name: `${name}_hoof_${side}`,
          parent: `${name}_lower_${side}`,
          at: hoof,
          reach: { to: [hoof[0], 0, hoof[2] + 0.04], thickness: radii[2] },
        },
      );
    }
  }
  return list;
}
