import { lerp } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import type { AnimalClip } from "../../../src/world/scenery/catalog/animalTraits";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { grounded } from "../kit/grounded";
import { boxOf, divided, shaded } from "../kit/mesh";
import type { Model, Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import { polygonised } from "../kit/polygonised";
import { Puppet } from "../kit/puppet";
import type { Ramp } from "../kit/ramp";
import { recorded } from "../kit/recorded";
import { blended, limb } from "../kit/shapes";
import { type Bone, type Clip, type Reach, weightsByDistance } from "../kit/skeleton";
import { minus, mixed, type Point } from "../kit/vectors";
import { nod, turns } from "./clips";

/** A cut across a wing: how far out from the middle, how high, and its front and rear edge. */
type Rib = readonly [x: number, y: number, front: number, rear: number];

/** A bird in the air, with its wings spread. Heights count from its belly. */
export interface GliderForm {
  /** Where its beak and its tail end, and how wide the tail is spread. */
  beak: number;
  tail: readonly [end: number, halfWidth: number];
  /** Half its thickness at the breast. */
  girth: number;
  /** Cuts across the wing, from the shoulder to the last feathers of the arm. The third one is the wrist. */
  wing: readonly Rib[];
  tip: Point;
  /** Long feathers that spread like fingers; without any the wing ends in a point. */
  fingers: number;
  /** Radians by which the model leans to its right at rest, with its left wing up. Its clips take that lean away. */
  lean?: number;
  beatS: number;
  colours: Readonly<Record<"body" | "head" | "above" | "below" | "tips" | "tail" | "beak", Ramp>>;
}

export function glider(name: string, form: GliderForm, clips: readonly AnimalClip[]): Model {
  const {
    wing: [shoulder, , wrist],
    tip,
    girth,
    beak,
    tail: [end],
  } = form;
  const middle = ([, , front, rear]: Rib) => (front + rear) / 2;
  const joints: (Bone & { to: Point; thickness: number })[] = [
    { name: "body", at: [0, girth, 0], to: [0, girth, end * 0.4], thickness: girth },
    {
      name: "head",
      parent: "body",
      at: [0, girth * 1.25, beak * 0.5],
      to: [0, girth * 1.3, beak],
      thickness: girth * 0.6,
    },
    {
      name: "tail",
      parent: "body",
      at: [0, girth * 1.1, end * 0.5],
      to: [0, girth * 1.1, end],
      thickness: girth * 0.6,
    },
    ...(
      [
        ["l", 1],
        ["r", -1],
      ] as const
    ).flatMap(([side, way]) => {
      const [root, hand]: Point[] = [
        [way * shoulder[0], shoulder[1], middle(shoulder)],
        [way * wrist[0], wrist[1], middle(wrist)],
      ];
      const thickness = (wrist[2] - wrist[3]) * 0.4;
      return [
        { name: `wing_${side}`, parent: "body", at: root, to: hand, thickness },
        {
          name: `hand_${side}`,
          parent: `wing_${side}`,
          at: hand,
          to: [way * tip[0], tip[1], tip[2]] as Point,
          thickness,
        },
      ];
    }),
  ];
  const level = [...trunk(form), ...feathers(name, form)];
  const skins = level.map(({ mesh }) =>
    weightsByDistance(
      mesh.positions,
      joints,
      joints.map(({ name: bone, to, thickness }): Reach => ({ bone, to, thickness })),
      0.3 * girth,
    ),
  );
  const leaning = leant(form.lean ?? 0);
  const tilted = level.map((part) => ({
    ...part,
    mesh: {
      ...part.mesh,
      positions: eachPoint(part.mesh.positions, leaning),
      normals: eachPoint(part.mesh.normals, leaning),
    },
  }));
  const lowest = boxOf(tilted.map(({ mesh }) => mesh)).min[1];
  const skeleton = joints.map(({ name: bone, parent, at }): Bone => ({
    name: bone,
    parent,
    at: minus(leaning(at), [0, lowest, 0]),
  }));
  return {
    meshes: [{ name, parts: grounded(tilted).map((part, i) => ({ ...part, skin: skins[i] })) }],
    skeleton,
    clips: flyingClips(skeleton, form, clips),
  };
}

/** Leans a bird to its right: its left wing rises, its right one sinks. */
function leant(by: number): (place: Point) => Point {
  const [sin, cos] = [Math.sin(by), Math.cos(by)];
  return ([x, y, z]) => [x * cos - y * sin, y * cos + x * sin, z];
}

const eachPoint = (numbers: readonly number[], moved: (place: Point) => Point): number[] =>
  Array.from({ length: numbers.length / 3 }, (_, i) =>
    moved([numbers[3 * i], numbers[3 * i + 1], numbers[3 * i + 2]]),
  ).flat();

function trunk({ girth, beak, tail: [end], colours }: GliderForm): Part[] {
  const [breast, throat, head]: Point[] = [
    [0, girth, 0.2 * beak],
    [0, girth * 1.2, 0.55 * beak],
    [0, girth * 1.3, 0.78 * beak],
  ];
  const shape = blended(
    0.3 * girth,
    limb(breast, throat, girth, girth * 0.62),
    limb(breast, [0, girth * 1.1, 0.62 * end], girth, girth * 0.3),
    limb(throat, head, girth * 0.56, girth * 0.56),
  );
  const skin = polygonised(
    shape,
    { min: [-1.5 * girth, -0.1 * girth, end], max: [1.5 * girth, 2.6 * girth, beak] },
    { cell: girth / 5, triangles: 200, hollowM: girth },
  );
  const lit = shaded(skin, ([x, y, z], [, up], i) =>
    clamp(0.2 + 0.35 * skin.shades[i] + 0.16 * up + 0.24 * noise3(x * 30, y * 30, z * 18), 0, 1),
  );
  const [body, hood] = divided(lit, ([, , z]) => z - 0.42 * beak);
  return [
    { material: "gefieder", paint: { ramp: colours.body }, mesh: body },
    { material: "gefieder_kopf", paint: { ramp: colours.head }, mesh: hood },
  ];
}

/** Wings, tail and beak: thin things, seen from both sides. */
function feathers(
  name: string,
  { wing, tip, fingers, girth, beak, tail: [end, halfTail], colours }: GliderForm,
): Part[] {
  const structure = new Structure(
    {
      schwingen: colours.above,
      schwingen_unten: colours.below,
      schwingen_spitze: colours.tips,
      schwanz: colours.tail,
      schnabel: colours.beak,
    },
    chance(name),
  );
  const thin = 0.06 * girth;
  for (const way of [1, -1]) {
    // Adds a thin sheet of feathers. Its corners go clockwise as seen from above, on the left wing.
    const sheet = (
      above: "schwingen" | "schwingen_spitze",
      below: "schwingen_unten" | "schwingen_spitze",
      corners: readonly Point[],
      shade: number,
    ) => {
      const [top, bottom] = [thin, -thin].map((up) => corners.map(([x, y, z]): Point => [way * x, y + up, z]));
      structure.face(above, way > 0 ? top.reverse() : top, shade);
      structure.face(below, way > 0 ? bottom : bottom.reverse(), shade);
    };
    const at = ([x, y, front, rear]: Rib, share: number): Point => [
      x,
      y + 0.12 * (front - rear) * Math.sin(Math.PI * share ** 0.6),
      lerp(front, rear, share),
    ];
    const perRib = 3;
    for (let i = 1; i < wing.length; i++) {
      const [inner, outer] = [wing[i - 1], wing[i]];
      const coverts = 0.42 + structure.chance.between(-0.04, 0.04);
      // A line with a corner at each feather: without them, a beating wing would open gaps.
      const seam = Array.from({ length: perRib + 1 }, (_, k) => mixed(at(inner, 0.36), at(outer, 0.36), k / perRib));
      sheet("schwingen", "schwingen_unten", [at(outer, 0), at(inner, 0), ...seam], coverts);
      // One feather beside the other, each with a round end.
      for (let k = 0; k < perRib; k++) {
        const along = (share: number, reach: number) => mixed(at(inner, reach), at(outer, reach), (k + share) / perRib);
        const feather = [along(0, 0.36), along(0, 0.96), along(0.55, 1.05), along(1, 0.96), along(1, 0.36)];
        sheet("schwingen", "schwingen_unten", feather, 0.56 + 0.07 * (k % 2) + structure.chance.between(-0.03, 0.03));
      }
    }
    const last = wing.at(-1)!;
    if (fingers === 0)
      sheet("schwingen_spitze", "schwingen_spitze", [at(last, 1), tip, at(last, 0.36), at(last, 0)], 0.5);
    for (let i = 0; i < fingers; i++) {
      const middle = (i + 0.5) / fingers;
      // The rear ones are shorter and point backwards.
      const [lengthM, back] = [(tip[0] - last[0]) * (1 - 0.34 * middle ** 2), 1.25 * middle - 0.06];
      const [start, rise] = [at(last, middle), (tip[1] - last[1]) / (tip[0] - last[0])];
      const halfM = (0.64 * (last[2] - last[3])) / fingers;
      // Each lies a little below the one before it, and covers it for half its length.
      const place = (share: number, side: number): Point => [
        start[0] + lengthM * share * Math.cos(back) + side * halfM * Math.sin(back),
        start[1] + lengthM * share * (rise + 0.16 * share) * (1 - 0.5 * middle) - 0.04 * girth * i,
        start[2] - lengthM * share * Math.sin(back) + side * halfM * Math.cos(back),
      ];
      const shade = 0.5 + 0.08 * (i % 2);
      sheet(
        "schwingen",
        "schwingen_unten",
        [place(-0.12, -1), place(0.56, -1.25), place(0.56, 1.25), place(-0.12, 1)],
        shade,
      );
      sheet(
        "schwingen_spitze",
        "schwingen_spitze",
        [place(0.56, -1.25), place(0.92, -0.5), place(1, 0.1), place(0.9, 0.7), place(0.56, 1.25)],
        shade,
      );
    }
  }
  const [root, y] = [0.5 * end, girth * 1.2];
  const tailFeathers = 6;
  for (let i = 0; i < tailFeathers; i++) {
    const at = (side: number, reach: number): Point => {
      const across = (2 * (i + side)) / tailFeathers - 1;
      return [
        across * lerp(0.5 * girth, halfTail, reach),
        y - 0.12 * girth * across ** 2,
        lerp(root, end, reach * (1 - 0.14 * across ** 2)),
      ];
    };
    const feather = [at(0, 0), at(1, 0), at(1, 0.96), at(0.5, 1), at(0, 0.96)];
    const shade = 0.5 + 0.09 * (i % 2);
    structure.face("schwanz", feather.map(([x, up, z]): Point => [x, up - thin, z]).reverse(), shade - 0.05);
    structure.face(
      "schwanz",
      feather.map(([x, up, z]): Point => [x, up + thin, z]),
      shade,
    );
  }
  pole(structure, "schnabel", [0, girth * 1.3, 0.82 * beak], [0, girth * 1.1, beak], girth * 0.26, girth * 0.05, 4);
  return structure.parts();
}

function flyingClips(
  bones: readonly Bone[],
  { beatS, girth, tip, lean = 0, wing: [shoulder] }: GliderForm,
  names: readonly AnimalClip[],
): Clip[] {
  const bird = Puppet.of(bones);
  const raised = Math.atan2(tip[1] - shoulder[1], tip[0] - shoulder[0]);
  const wings = (arm: number, hand: number) => {
    for (const [side, way] of [
      ["l", 1],
      ["r", -1],
    ] as const) {
      nod(bird, `wing_${side}`, 0, 0, way * arm);
      nod(bird, `hand_${side}`, 0, 0, way * hand);
    }
  };
  const poses: Partial<Record<AnimalClip, readonly [durationS: number, pose: (share: number) => void]>> = {
    Fly: [
      beatS,
      (share) => {
        nod(bird, "body", 0, 0, -lean);
        bird.shift("body", bird.now("body").set(0, -0.5 * girth * turns(share), 0));
        // The hand follows the arm, and folds a little on the way up.
        wings(0.62 * turns(share) - 0.7 * raised, 0.5 * turns(share - 0.17) - 0.1);
        nod(bird, "head", 0.05 * turns(share));
      },
    ],
    Glide: [
      8,
      (share) => {
        nod(bird, "body", 0.03 * turns(2 * share), 0, 0.12 * turns(share) - lean);
        wings(0.04 * turns(2 * share + 0.2), 0.05 * turns(5 * share));
        nod(bird, "tail", 0.05 * turns(3 * share), 0, -0.25 * turns(share));
        nod(bird, "head", 0.15, 0.5 * turns(share) ** 3);
      },
    ],
  };
  return names.flatMap((name) => {
    const found = poses[name];
    return found
      ? [
          recorded(
            bird,
            bones,
            { name, durationS: found[0], frames: name === "Fly" ? 20 : 40, carrier: "body" },
            (_, share) => found[1](share),
          ),
        ]
      : [];
  });
}
