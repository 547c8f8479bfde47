import { clamp } from "../../../src/core/numbers";
import type { AnimalClip } from "../../../src/world/scenery/catalog/animalTraits";
import { divided, joined, type Mesh, shaded, tube } from "../kit/mesh";
import type { Model, Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import { polygonised } from "../kit/polygonised";
import { Puppet } from "../kit/puppet";
import type { Ramp } from "../kit/ramp";
import { recorded } from "../kit/recorded";
import { ball, blended, limb, mirrored } from "../kit/shapes";
import { type Bone, type Clip, weightsByDistance } from "../kit/skeleton";
import type { Point } from "../kit/vectors";
import { nod, turns } from "./clips";
import type { Place } from "./form";

type Knot = readonly [y: number, z: number, radius: number];

/** Measures of a bird that stands or swims, with folded wings. */
export interface BirdForm {
  breast: Knot;
  rump: Knot;
  tail: Knot;
  /** From the breast up to the head. */
  neck: readonly Knot[];
  /** Radians by which the joints along the neck, and then the head, bend to reach the water. */
  dip?: readonly number[];
  head: Knot;
  beak: { lengthM: number; radius: number };
  /** Middle of the left wing, and half its thickness, height and length. */
  wing: { at: Point; half: Point };
  leg: { x: number; top: Place; radius: number; toesM: number };
  comb?: boolean;
  plumage: Ramp;
  /** Patches of another colour, where `at` is above 0. Each only covers what those before it left. */
  patches: readonly { ramp: Ramp; at: (place: Point) => number }[];
  beakRamp: Ramp;
  legRamp: Ramp;
}

const middle = ([y, z]: readonly number[]): Point => [0, y, z];

export function bird(name: string, form: BirdForm, clips: readonly AnimalClip[]): Model {
  const parts = birdParts(form);
  if (clips.length === 0) return { meshes: [{ name, parts }] };
  const { breast, rump, tail, neck, head, leg, beak, dip = [1.25, 0.25] } = form;
  const necks = neckJoints(dip);
  const skeleton: Bone[] = [
    { name: "body", at: middle(rump) },
    ...necks.map((joint, i): Bone => ({ name: joint, parent: necks[i - 1] ?? "body", at: middle(neck[i]) })),
    { name: "head", parent: necks.at(-1), at: middle(neck.at(-1)!) },
    { name: "tail", parent: "body", at: middle(rump) },
    ...(
      [
        ["l", 1],
        ["r", -1],
      ] as const
    ).map(([side, way]): Bone => ({ name: `leg_${side}`, parent: "body", at: [way * leg.x, ...leg.top] })),
  ];
  const reaches = [
    { bone: "body", to: middle(breast), thickness: breast[2] },
    ...necks.map((bone, i) => ({
      bone,
      to: middle(neck[i + 1 < necks.length ? i + 1 : neck.length - 1]),
      thickness: neck.at(-1)![2],
    })),
    { bone: "head", to: [0, head[0], head[1] + head[2] + beak.lengthM] as Point, thickness: head[2] },
    { bone: "tail", to: middle(tail), thickness: 0.001 },
  ];
  const feet = (["l", "r"] as const).map((side, i) => ({
    bone: `leg_${side}`,
    to: [(i === 0 ? 1 : -1) * leg.x, 0, leg.top[1]] as Point,
  }));
  const skinned = parts.map((part) => ({
    ...part,
    skin: weightsByDistance(part.mesh.positions, skeleton, part.material === "fuss" ? feet : reaches, 0.02),
  }));
  return { meshes: [{ name, parts: skinned }], skeleton, clips: swimmersClips(skeleton, clips, dip) };
}

function birdParts(form: BirdForm): Part[] {
  const { breast, rump, tail, neck, head, beak, wing, leg, comb } = form;
  const knots = [breast, rump, tail, ...neck, head];
  const body = blended(
    0.35 * breast[2],
    limb(middle(breast), middle(rump), breast[2], rump[2]),
    limb(middle(rump), middle(tail), rump[2] * 0.7, tail[2]),
    ...neck.slice(1).map((to, i) => limb(middle(neck[i]), middle(to), neck[i][2], to[2])),
  );
  const shape = blended(
    0.15 * breast[2],
    body,
    limb(middle(neck.at(-1)!), middle(head), neck.at(-1)![2], head[2]),
    mirrored(ball(wing.at, wing.half)),
  );
  const [low, high] = [Math.min(...knots.map(([, z, r]) => z - r)), Math.max(...knots.map(([, z, r]) => z + r))];
  const top = Math.max(...knots.map(([y, , r]) => y + r)) + 0.03;
  const skin = polygonised(
    shape,
    { min: [-0.3, 0.001, low - 0.03], max: [0.3, top, high + 0.03] },
    {
      cell: (high - low) / 50,
      triangles: 330 - 30 * form.patches.length,
      hollowM: 0.08 * (high - low),
    },
  );
  const feathers = shaded(skin, ([x, y, z], [, up], i) =>
    clamp(0.2 + 0.35 * skin.shades[i] + 0.16 * up + 0.24 * noise3(x * 40, y * 40, z * 22), 0, 1),
  );
  let rest: Mesh = feathers;
  const patches = form.patches.map(({ ramp, at }, i): Part => {
    const [below, above] = divided(rest, at);
    rest = below;
    return { material: `gefieder_${i + 1}`, paint: { ramp }, mesh: above };
  });
  const front = head[1] + head[2] * 0.7;
  const bill = tube(
    [
      [0, head[0], front],
      [0, head[0] - 0.15 * beak.lengthM, front + beak.lengthM * 0.6],
      [0, head[0] - 0.3 * beak.lengthM, front + beak.lengthM],
    ],
    [beak.radius, beak.radius * 0.82, beak.radius * 0.3],
    5,
  );
  const eyes = [1, -1].map((way) => {
    const outwards = [0.7, 1.02, 1.04].map((share): Point => [
      way * head[2] * share,
      head[0] + head[2] * 0.25,
      head[1] + head[2] * 0.35,
    ]);
    return tube(outwards, [head[2] * 0.2, head[2] * 0.17, 0.0005], 4);
  });
  const legs = [1, -1].flatMap((way) => {
    const foot: Point = [way * leg.x, leg.radius, leg.top[1]];
    const toes = [-0.5, 0, 0.5].map((turn) => {
      const tip: Point = [foot[0] + Math.sin(turn) * leg.toesM, leg.radius * 0.5, foot[2] + Math.cos(turn) * leg.toesM];
      return tube([foot, tip], [leg.radius, leg.radius * 0.5], 3);
    });
    return [tube([[way * leg.x, ...leg.top], foot], [leg.radius * 1.3, leg.radius], 4), ...toes];
  });
  const red = comb
    ? [
        ...[-0.5, 0.1, 0.7].map((along) =>
          tube(
            [
              [0, head[0] + head[2] * 0.7, head[1] + along * head[2]],
              [0, head[0] + head[2] * 1.75, head[1] + (along - 0.15) * head[2]],
            ],
            [head[2] * 0.36, head[2] * 0.08],
            4,
          ),
        ),
        tube(
          [
            [0, head[0] - head[2] * 0.5, front],
            [0, head[0] - head[2] * 1.7, front],
          ],
          [head[2] * 0.2, head[2] * 0.36],
          4,
        ),
      ]
    : [];
  const part = (material: string, ramp: Ramp, mesh: Mesh): Part => ({ material, paint: { ramp }, mesh });
  return [
    part("gefieder", form.plumage, rest),
    ...patches,
    part("schnabel", form.beakRamp, bill),
    part("fuss", form.legRamp, joined(...legs)),
    part("auge", [0x0d0b0a, 0x2a2220], joined(...eyes)),
    part("kamm", [0x6d1712, 0xb52c22, 0xd6564a], joined(...red)),
  ].filter(({ mesh }) => mesh.indices.length > 0);
}

/** Names of the neck's joints. A long neck has several, to bend in a curve. */
const neckJoints = (dip: readonly number[]) => dip.slice(1).map((_, i) => (i === 0 ? "neck" : `neck_${i + 1}`));

/** Feet go to and fro below the water; the bird looks around, or reaches under. */
function swimmersClips(bones: readonly Bone[], names: readonly AnimalClip[], dip: readonly number[]): Clip[] {
  const body = Puppet.of(bones);
  const paddle = (rounds: number, strength: number) => {
    nod(body, "leg_l", strength * turns(rounds));
    nod(body, "leg_r", -strength * turns(rounds));
  };
  const poses: Partial<Record<AnimalClip, readonly [durationS: number, pose: (share: number) => void]>> = {
    Idle: [
      7,
      (share) => {
        nod(body, "body", 0.02 * turns(2 * share), 0, 0.02 * turns(3 * share));
        nod(body, "head", 0, 0.6 * turns(share) ** 3);
        nod(body, "tail", 0, 0.2 * turns(9 * share) * Math.max(0, turns(share + 0.4)) ** 4);
        paddle(3 * share, 0.2);
      },
    ],
    Eat: [
      5,
      (share) => {
        const under = Math.min(1, 1.6 * Math.max(0, turns(share)));
        nod(body, "body", 0.12 * under);
        neckJoints(dip).forEach((joint, i) => {
          nod(body, joint, dip[i] * under);
        });
        nod(body, "head", dip.at(-1)! * under + 0.08 * under * turns(8 * share));
        paddle(4 * share, 0.3);
      },
    ],
    Swim: [
      2,
      (share) => {
        nod(body, "body", 0.015 * turns(2 * share), 0, 0.025 * turns(2 * share));
        nod(body, "neck", 0.05 + 0.05 * turns(2 * share));
        nod(body, "head", -0.05 - 0.05 * turns(2 * share));
        paddle(2 * share, 0.5);
      },
    ],
  };
  return names.flatMap((name) => {
    const found = poses[name];
    return found
      ? [
          recorded(body, bones, { name, durationS: found[0], frames: 40, carrier: "body" }, (_, share) =>
            found[1](share),
          ),
        ]
      : [];
  });
}
