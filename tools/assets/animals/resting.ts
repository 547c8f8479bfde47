import { clamp } from "../../../src/core/numbers";
import type { AnimalClip } from "../../../src/world/scenery/catalog/animalTraits";
import { grounded } from "../kit/grounded";
import { boxOf, divided, joined, type Mesh, shaded, tube } from "../kit/mesh";
import type { Model, Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import { polygonised } from "../kit/polygonised";
import { Puppet } from "../kit/puppet";
import { recorded } from "../kit/recorded";
import { ball, blended, limb, mirrored } from "../kit/shapes";
import { type Bone, type Clip, type Reach, weightsByDistance } from "../kit/skeleton";
import type { Point } from "../kit/vectors";
import { nod, turns } from "./clips";
import type { Coat } from "./form";

type Knot = readonly [y: number, z: number, radius: number];
type Limb = readonly [from: Point, to: Point, radius: number, endRadius: number];

/** An animal that sits up or lies, and only moves from its chest upwards. */
export interface RestingForm {
  /** From its rear to the neck. */
  body: readonly [Knot, Knot, Knot, ...Knot[]];
  head: Knot;
  nose: Knot;
  ears?: number;
  /** Limbs of the left side, under the same coat as the body. */
  limbs: readonly Limb[];
  tail?: Limb;
  /** What lies flat on the ground: feet, or flippers. */
  feet: { material: "huf" | "flosse"; limbs: readonly Limb[] };
  /** Radians by which it bows to eat: over its paws, or down to the ground. */
  bow: number;
  coat: Coat;
}

const middle = ([y, z]: Knot): Point => [0, y, z];

export function resting(name: string, form: RestingForm, clips: readonly AnimalClip[]): Model {
  const { body, head, nose } = form;
  const [chest, neck] = [body.at(-2)!, body.at(-1)!];
  const skeleton: Bone[] = [
    { name: "body", at: middle(body[0]) },
    { name: "chest", parent: "body", at: middle(chest) },
    { name: "neck", parent: "chest", at: middle(neck) },
    { name: "head", parent: "neck", at: middle(head) },
  ];
  const reaches: Reach[] = [
    { bone: "body", to: middle(body.at(-3)!), thickness: body.at(-3)![2] },
    { bone: "chest", to: middle(neck), thickness: neck[2] },
    { bone: "neck", to: middle(head), thickness: head[2] * 0.6 },
    { bone: "head", to: middle(nose), thickness: head[2] * 0.9 },
  ];
  const still = (mesh: Readonly<Mesh>) => ({
    joints: mesh.shades.flatMap(() => [0, 0, 0, 0]),
    weights: mesh.shades.flatMap(() => [1, 0, 0, 0]),
  });
  const skinOf = ({ material, mesh }: Part) =>
    material === form.feet.material
      ? still(mesh)
      : weightsByDistance(mesh.positions, skeleton, reaches, 0.25 * neck[2]);
  const parts = restingParts(form).map((part) => ({ ...part, skin: skinOf(part) }));
  return { meshes: [{ name, parts }], skeleton, clips: restingClips(skeleton, form, clips) };
}

function restingParts({ body, head, nose, ears = 0, limbs, tail, feet, coat }: RestingForm): Part[] {
  const soft = 0.4 * head[2];
  const trunk = blended(
    2 * soft,
    ...body.slice(1).map((to, i) => limb(middle(body[i]), middle(to), body[i][2], to[2])),
  );
  const skull = blended(
    soft,
    limb(middle(body.at(-1)!), middle(head), body.at(-1)![2], head[2] * 0.9),
    ball(middle(head), head[2]),
    limb(middle(head), middle(nose), head[2] * 0.7, nose[2]),
  );
  const sides = limbs.map((one) => mirrored(limb(...one)));
  const ear = ears ? [mirrored(ball([head[2] * 0.9, head[0] + head[2] * 0.78, head[1] - head[2] * 0.25], ears))] : [];
  const shape = blended(soft, trunk, skull, ...sides, ...ear, ...(tail ? [limb(...tail)] : []));
  const ends = [...body, head, nose].map(([y, z, radius]) => ({ y, z, radius }));
  const rear = Math.min(...ends.map(({ z, radius }) => z - radius), tail ? tail[1][2] - tail[3] : 0);
  const front = Math.max(...ends.map(({ z, radius }) => z + radius));
  const half = Math.max(...body.map(([, , radius]) => radius), ...limbs.map(([, [x], , radius]) => x + radius));
  const top = Math.max(...ends.map(({ y, radius }) => y + radius)) + ears + 0.02;
  const skin = polygonised(
    shape,
    { min: [-1.2 * half, 0.001, rear - 0.02], max: [1.2 * half, top, front + 0.02] },
    {
      cell: (front - rear) / 60,
      triangles: 340,
      hollowM: head[2],
    },
  );
  const scale = 0.5 / head[2];
  const contrast = coat.contrast ?? 1;
  // Darker above than below, and spotted.
  const lit = shaded(skin, ([x, y, z], [, up], i) => {
    const spots = noise3(x * scale, y * scale, z * scale) - 0.5;
    return clamp(0.3 + 0.36 * skin.shades[i] - 0.08 * contrast * up + 0.24 * contrast * spots, 0, 1);
  });
  const [hairy, bare] = divided(
    lit,
    ([x, y, z]) => nose[2] * 0.95 - Math.hypot(x, y - nose[0], z - nose[1] - nose[2] * 0.5),
  );
  let coated = hairy;
  const patches = [...(coat.patches ? [coat.patches] : []), ...(coat.more ?? [])].map(({ ramp, at }, i): Part => {
    const [below, above] = divided(coated, at);
    coated = below;
    return { material: `fell_fleck_${i + 1}`, paint: { ramp }, mesh: above };
  });
  const flat = feet.limbs.flatMap(([from, to, radius, end]) =>
    [1, -1].map((way): Mesh => {
      const half = from.map((value, axis) => (value + to[axis]) / 2);
      const mesh = tube(
        [from, half, to].map(([x, y, z]): Point => [way * x, y, z]),
        [radius, end, end * 0.5],
        5,
      );
      const low = boxOf([mesh]).min[1];
      return {
        ...mesh,
        positions: mesh.positions.map((value, i) => (i % 3 === 1 ? Math.max(0, (value - low) * 0.6) : value)),
      };
    }),
  );
  const eyes = [1, -1].map((way) => {
    const at = (out: number): Point => [way * head[2] * out, head[0] + head[2] * 0.22, head[1] + head[2] * 0.5];
    return tube([at(0.6), at(0.88), at(0.92)], [head[2] * 0.23, head[2] * 0.2, 0.0005], 5);
  });
  return grounded(
    [
      { material: "fell", paint: { ramp: coat.main }, mesh: coated },
      ...patches,
      { material: "maul", paint: { ramp: coat.muzzle }, mesh: bare },
      { material: feet.material, paint: { ramp: coat.horn }, mesh: joined(...flat) },
      { material: "auge", paint: { ramp: [0x0d0b0a, 0x2a2220] }, mesh: joined(...eyes) },
    ].filter(({ mesh }) => mesh.indices.length > 0),
  );
}

/** Looks about for long, and bows to eat. */
function restingClips(bones: readonly Bone[], { bow }: RestingForm, names: readonly AnimalClip[]): Clip[] {
  const animal = Puppet.of(bones);
  const poses: Partial<Record<AnimalClip, (share: number) => void>> = {
    Idle: (share) => {
      nod(animal, "chest", 0.02 * turns(3 * share));
      nod(animal, "neck", 0, 0.3 * turns(share) ** 3);
      nod(animal, "head", 0.05 * turns(2 * share), 0.5 * turns(share) ** 3);
    },
    Eat: (share) => {
      nod(animal, "chest", 0.3 * bow);
      nod(animal, "neck", 0.5 * bow, 0.08 * turns(share));
      nod(animal, "head", 0.2 * bow + 0.05 * turns(12 * share) * Math.max(0, turns(2 * share)));
    },
  };
  return names.flatMap((name) => {
    const pose = poses[name];
    return pose
      ? [
          recorded(
            animal,
            bones,
            { name, durationS: name === "Eat" ? 5 : 9, frames: 45, carrier: "body" },
            (_, share) => {
              pose(share);
            },
          ),
        ]
      : [];
  });
}
