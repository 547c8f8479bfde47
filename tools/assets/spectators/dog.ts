import { lerp } from "../../../src/core/easing";
import { dogPairs } from "../../../src/world/scenery/people/personPalettes";
import type { QuadrupedForm } from "../animals/form";
import { quadruped } from "../animals/quadruped";
import { frozen } from "../kit/frozen";
import { joined, type Mesh, shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import { around } from "../kit/ramp";
import type { Bone, Clip } from "../kit/skeleton";
import { plus, type Point } from "../kit/vectors";
import { plain } from "./carried";

const [coat, second] = dogPairs[0];

const dog: QuadrupedForm = {
  trunk: [
    [-0.56, 0.93, 0.76, 0.06],
    [-0.48, 0.99, 0.71, 0.12],
    [-0.2, 1.01, 0.67, 0.135],
    [0.1, 1.02, 0.54, 0.165],
    [0.34, 1.04, 0.47, 0.16],
    [0.48, 0.97, 0.56, 0.11],
  ],
  neck: { from: [0.84, 0.38], to: [1.27, 0.6], radii: [0.145, 0.1], deep: 1.2 },
  head: { length: 0.38, pitch: 0.28, radii: [0.115, 0.055], deep: 1 },
  ears: { length: 0.19, up: -0.9, width: 0.06 },
  tail: { from: [0.96, -0.52], length: 0.62, radius: 0.04, tuft: 0, lift: 1.9, brush: 0.055 },
  fore: { x: 0.1, top: [0.66, 0.3], knee: [0.36, 0.33], ankle: [0.09, 0.31], radii: [0.066, 0.042, 0.034] },
  hind: { x: 0.11, top: [0.68, -0.34], knee: [0.38, -0.53], ankle: [0.1, -0.46], radii: [0.088, 0.044, 0.035] },
  hoof: 0.054,
  enlarged: 2,
  coat: {
    main: around(coat, 0.5, 1.25),
    muzzle: plain,
    horn: around(second, 0.5, 1.1),
    patches: {
      ramp: around(second, 0.5, 1.1),
      at: ([x, y, z]) => {
        const legs = 0.3 - y;
        const chest = Math.min(0.3 - Math.hypot(0.8 * x, y - 0.64, z - 0.56), z - 0.3);
        const face = 0.1 - Math.hypot(x, y - 1.03, z - 0.92);
        return Math.max(legs, chest, face);
      },
    },
  },
};

/** Names by which the program recolours a dog. Paws (`huf`) get the colour of the legs. */
const materials: Readonly<Record<string, string>> = { fell: "dog", fell_fleck: "dog_b", huf: "dog_b" };

interface Companion {
  parts: Part[];
  skeleton: readonly Bone[];
  clips: readonly Clip[];
}

/**
 * A dog that trots ahead at somebody's right hand, on a leash that both of them move. In the skeleton its bones come
 * after the person's.
 */
export function dogOnLeash(name: string, bones: readonly Bone[], isLow: boolean): Companion {
  const hand = bones.findIndex((bone) => bone.name === "hand_r");
  const at: Point = [-0.47, 0, 0.72];
  const fist = plus(bones[hand].at, [0, -0.06, 0.02]);
  if (isLow) {
    const parts = [...simpleDog(at), leash(fist, plus(at, [0, 0.5, 0.26]), true)];
    return {
      parts: parts.map((part) => ({ ...part, skin: followed(part.mesh, () => [0, 0, 0]) })),
      skeleton: [],
      clips: [],
    };
  }
  const {
    meshes: [{ parts }],
    skeleton = [],
    clips = [],
  } = frozen(quadruped(name, dog, ["Walk", "Idle"], false), "Walk", 0.2);
  const moved = (numbers: readonly number[]) => numbers.map((value, i) => value + at[i % 3]);
  const neck = skeleton.findIndex((bone) => bone.name === "neck_top");
  const [lower, upper] = ["neck_top", "head"].map((joint) =>
    plus(skeleton.find((bone) => bone.name === joint)!.at, at),
  );
  const onNeck = (share: number): Point => [
    lerp(lower[0], upper[0], share),
    lerp(lower[1], upper[1], share),
    lerp(lower[2], upper[2], share),
  ];
  const band = shaded(tube([onNeck(0.12), onNeck(0.42)], [0.071, 0.067], 8), () => 0.25);
  const collar = plus(onNeck(0.27), [0, 0.03, -0.055]);
  const line = leash(fist, collar, false);
  return {
    parts: [
      ...parts.map((part): Part => {
        const isPlain = !(part.material in materials);
        const mesh = {
          ...part.mesh,
          positions: moved(part.mesh.positions),
          ...(isPlain && { shades: part.mesh.shades.map((shade) => 0.22 * shade) }),
        };
        const joints = part.skin!.joints.map((joint) => joint + bones.length);
        return {
          ...part,
          material: materials[part.material] ?? "plain",
          mesh,
          paint: isPlain ? { ramp: plain } : part.paint,
          skin: { ...part.skin!, joints },
        };
      }),
      { ...line, mesh: band, skin: followed(band, () => [bones.length + neck, 0, 0]) },
      {
        ...line,
        skin: followed(line.mesh, (point) => [
          hand,
          bones.length + neck,
          Math.min(1, Math.max(0, (fist[1] - point[1]) / (fist[1] - collar[1]))),
        ]),
      },
    ],
    skeleton: skeleton.map((bone) => ({
      ...bone,
      name: dogBone(bone.name),
      parent: bone.parent && dogBone(bone.parent),
      at: plus(bone.at, at),
    })),
    clips: clips.map((clip) => ({
      ...clip,
      // Bones that rest in a clip must say so: the model is stored in the middle of a step.
      bones: Object.fromEntries(
        skeleton
          .filter((bone) => bone.name !== "jaw")
          .map(({ name: bone }) => {
            const { rotation = clip.timesS.flatMap(() => [0, 0, 0, 1]), translation } = clip.bones[bone] ?? {};
            return [dogBone(bone), { rotation, ...(translation && { translation: moved(translation) }) }];
          }),
      ),
    })),
  };
}

const dogBone = (name: string) => `dog_${name}`;

/** Joins the moves of two clips into one as long as the first. */
export function together(clip: Clip, other?: Clip): Clip {
  if (!other) return clip;
  const last = other.timesS.length - 1;
  const frames = clip.timesS.map((_, i) => Math.round((i / (clip.timesS.length - 1)) * last));
  const picked = (values: readonly number[], size: number) =>
    frames.flatMap((frame) => values.slice(size * frame, size * (frame + 1)));
  const bones = Object.entries(other.bones).map(
    ([name, { rotation, translation }]) =>
      [
        name,
        {
          ...(rotation && { rotation: picked(rotation, 4) }),
          ...(translation && { translation: picked(translation, 3) }),
        },
      ] as const,
  );
  return { ...clip, bones: { ...clip.bones, ...Object.fromEntries(bones) } };
}

/** For each vertex: two bones, and the share of the second one. */
function followed(
  mesh: Readonly<Mesh>,
  at: (point: Point) => readonly [first: number, second: number, share: number],
): NonNullable<Part["skin"]> {
  const shares = mesh.shades.map((_, i) =>
    at([mesh.positions[3 * i], mesh.positions[3 * i + 1], mesh.positions[3 * i + 2]]),
  );
  return {
    joints: shares.flatMap(([first, second]) => [first, second, 0, 0]),
    weights: shares.flatMap(([, , share]) => [1 - share, share, 0, 0]),
  };
}

function leash(from: Point, to: Point, isLow: boolean): Part {
  const pieces = isLow ? 1 : 6;
  const points = Array.from({ length: pieces + 1 }, (_, i): Point => {
    const share = i / pieces;
    return [
      lerp(from[0], to[0], share),
      lerp(from[1], to[1], share) - 0.3 * share * (1 - share),
      lerp(from[2], to[2], share),
    ];
  });
  return {
    material: "plain",
    paint: { ramp: plain },
    mesh: shaded(
      tube(
        points,
        points.map(() => (isLow ? 0.012 : 0.009)),
        3,
      ),
      () => 0.3,
    ),
  };
}

/** A dog for the distance, where only its outline is seen. */
function simpleDog(at: Point): Part[] {
  const limb = (sides: number, ...rings: readonly (readonly [x: number, y: number, z: number, radius: number])[]) =>
    tube(
      rings.map(([x, y, z]) => plus([x, y, z], at)),
      rings.map(([, , , radius]) => radius),
      sides,
    );
  const body = [
    limb(4, [0, 0.43, -0.3, 0.02], [0, 0.42, -0.22, 0.085], [0, 0.385, 0.14, 0.125], [0, 0.4, 0.27, 0.004]),
    limb(3, [0, 0.4, 0.15, 0.09], [0, 0.6, 0.27, 0.06]),
    limb(3, [0, 0.62, 0.2, 0.03], [0, 0.61, 0.3, 0.07], [0, 0.56, 0.48, 0.025]),
    limb(3, [0, 0.45, -0.27, 0.025], [0, 0.62, -0.42, 0.012]),
  ];
  const legs = [
    [0.06, 0.2],
    [-0.06, 0.12],
    [0.06, -0.2],
    [-0.06, -0.26],
  ].map(([x, z]) => limb(3, [0.75 * x, 0.38, z, 0.045], [x, 0, z + 0.02, 0.024]));
  return [
    { material: "dog", paint: { ramp: around(coat, 0.5, 1.25) }, mesh: shaded(joined(...body), () => 0.5) },
    { material: "dog_b", paint: { ramp: around(second, 0.5, 1.1) }, mesh: shaded(joined(...legs), () => 0.46) },
  ];
}
