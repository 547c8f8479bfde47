import { LatheGeometry, Vector2 } from "three";
import { metal } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import { meshOf, placed, shaded } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { bulbUnderTopM } from "./lamps";

interface Lantern {
  height: number;
  /** Outline of the mast, from the foot up: radius and share of its height. */
  mast: readonly (readonly [radius: number, share: number])[];
  sides: number;
  paint: Ramp;
}

const cast = [
  [0.15, 0],
  [0.15, 0.03],
  [0.1, 0.06],
  [0.1, 0.2],
  [0.075, 0.22],
  [0.045, 0.26],
  [0.04, 0.9],
  [0.06, 0.92],
  [0.035, 0.95],
  [0.09, 1],
] as const;
const plain = [
  [0.1, 0],
  [0.1, 0.01],
  [0.055, 0.04],
  [0.05, 0.97],
  [0.08, 1],
] as const;

export const lanterns: Record<string, Lantern> = {
  lantern_post: { height: 3, mast: cast, sides: 4, paint: metal.iron },
  street_lamp_b: { height: 4.6, mast: plain, sides: 6, paint: metal.rust },
  pr_lamp_classic: { height: 4.2, mast: cast, sides: 6, paint: metal.green },
};

/**
 * A post with a lantern on top. The program hangs its own flat bulb into it, so the lantern has bars and a roof, but no
 * panes before the light.
 */
export function lantern(name: string, { height, mast, sides, paint }: Lantern, isLow: boolean): Part[] {
  const structure = new Structure({ metall_mast: paint, lamp_glow: [0xb9a77a, 0xf2e2b4, 0xfff6da] }, chance(name));
  const bulb = height - bulbUnderTopM(height);
  const [low, high] = [bulb - 0.2, bulb + 0.15];
  const lathe = (
    material: "metall_mast" | "lamp_glow",
    profile: readonly (readonly [radius: number, y: number])[],
    round: number,
    shade: number,
  ) => {
    const turned = new LatheGeometry(
      profile.map(([radius, y]) => new Vector2(radius, y)),
      round,
    );
    const mesh = meshOf(turned, placed({ turned: [0, Math.PI / round, 0] }));
    structure.add(
      material,
      shaded(mesh, ([, y], [x, up]) => shade + 0.25 * up + 0.12 * x - (y < 0.25 ? 0.15 : 0)),
    );
  };
  lathe(
    "metall_mast",
    (isLow ? mast.filter((_, i) => i % 3 === 0) : mast).map(([radius, share]) => [radius, share * low]),
    isLow ? 4 : 8,
    0.42,
  );
  const corner = (radius: number, i: number): [number, number] => [
    Math.sin(((i + 0.5) / sides) * 2 * Math.PI) * radius,
    Math.cos(((i + 0.5) / sides) * 2 * Math.PI) * radius,
  ];
  const [foot, eaves] = [0.15, 0.25];
  for (let i = 0; i < sides; i++) {
    const [[x, z], [topX, topZ]] = [corner(foot, i), corner(eaves - 0.015, i)];
    const angle = Math.atan2(x, z);
    const [side, front] = [Math.cos(angle) * 0.013, -Math.sin(angle) * 0.013];
    structure.face(
      "metall_mast",
      [
        [x - side, low, z - front],
        [x + side, low, z + front],
        [topX + side, high, topZ + front],
        [topX - side, high, topZ - front],
      ],
      0.4,
    );
    structure.face(
      "metall_mast",
      [
        [x + side, low, z + front],
        [x - side, low, z - front],
        [topX - side, high, topZ - front],
        [topX + side, high, topZ + front],
      ],
      0.2,
    );
  }
  lathe(
    "metall_mast",
    [
      [0.001, low],
      [foot + 0.02, low],
      [foot + 0.02, low + 0.03],
      [0.001, low + 0.03],
    ],
    sides,
    0.35,
  );
  const roof = height - high;
  lathe(
    "metall_mast",
    [
      [eaves + 0.005, high - 0.01],
      [eaves, high + 0.02],
      [0.1, high + 0.5 * roof],
      [0.075, high + 0.55 * roof],
      [0.075, high + 0.7 * roof],
      [0.03, high + 0.78 * roof],
      [0.001, height],
    ],
    sides,
    0.45,
  );
  // The roof's inside is white, and has the material that glows.
  lathe(
    "lamp_glow",
    [
      [0.001, high + 0.1],
      [eaves - 0.02, high - 0.012],
    ],
    sides,
    0.9,
  );
  return structure.parts();
}
