import { metal, paint, timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed, shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { ragged } from "./bales";
import { snow } from "./logs";

interface Snowman {
  /** Radius and middle of each ball, from the ground up. */
  balls: readonly (readonly [radius: number, y: number])[];
  height: number;
  arms: number;
  hat: "bucket" | "hat";
  scarf: Ramp;
}

export const snowmen: Record<string, Snowman> = {
  na_schneemann: {
    balls: [
      [0.44, 0.38],
      [0.32, 0.9],
      [0.22, 1.27],
    ],
    height: 1.6,
    arms: 1.2,
    hat: "hat",
    scarf: paint.red,
  },
  na_schneemann_b: {
    balls: [
      [0.39, 0.34],
      [0.27, 0.84],
    ],
    height: 1.35,
    arms: 1.1,
    hat: "bucket",
    scarf: paint.green,
  },
};

/** A snowman with a carrot, coals, twigs, a scarf, and a hat or a bucket. */
export function snowman(name: string, { balls, height, arms, hat, scarf }: Snowman, isLow: boolean): Part[] {
  const structure = new Structure(
    {
      schnee: snow,
      kohle: metal.iron,
      ruebe: [0x8a3a10, 0xdb7420, 0xf2a860] as Ramp,
      ast: timber.dark,
      schal: scarf,
      blech_eimer: metal.zinc,
    },
    chance(name),
  );
  const round = isLow ? 7 : 10;
  for (const [radius, y] of balls) {
    const rows = isLow ? 4 : 5;
    const profile = Array.from(
      { length: rows + 1 },
      (_, i) =>
        [Math.max(0.001, Math.sin((i / rows) * Math.PI) * radius), -Math.cos((i / rows) * Math.PI) * radius] as const,
    );
    turned(structure, "schnee", profile, [0, y, 0], round, 0.5);
  }
  const [[headRadius, headY], [bodyRadius, bodyY]] = [balls.at(-1)!, balls.at(-2)!];
  const brim = headY + headRadius * 0.72;
  const top = height - brim;
  if (hat === "hat") {
    const brimM = headRadius * 1.25;
    const profile = [
      [0.001, 0],
      [brimM, 0],
      [brimM, 0.025],
      [headRadius * 0.8, 0.03],
      [headRadius * 0.76, top],
      [0.001, top],
    ] as const;
    turned(structure, "kohle", profile, [0, brim, 0], isLow ? 6 : 10, 0.4);
  } else
    turned(
      structure,
      "blech_eimer",
      [
        [headRadius * 0.85, 0],
        [headRadius * 0.62, top],
        [0.001, top],
      ],
      [0, brim, 0],
      isLow ? 6 : 10,
      0.45,
      [0, 0, 0.08],
    );
  structure.add(
    "ruebe",
    shaded(
      tube(
        [
          [0, headY, headRadius * 0.9],
          [0.01, headY - 0.01, headRadius + 0.17],
        ],
        [0.035, 0.004],
        isLow ? 3 : 5,
      ),
      () => 0.6,
    ),
  );
  const shoulder = balls.length > 2 ? bodyY + 0.08 : bodyY + bodyRadius * 0.75;
  const from = balls.length > 2 ? bodyRadius * 0.85 : bodyRadius * 0.5;
  for (const side of [-1, 1]) {
    pole(
      structure,
      "ast",
      [side * from, shoulder, 0],
      [(side * arms) / 2, shoulder + 0.22, 0.06],
      0.018,
      0.009,
      3,
      0.4,
    );
    if (isLow) continue;
    pole(
      structure,
      "ast",
      [side * arms * 0.42, shoulder + 0.14, 0.03],
      [side * arms * 0.47, shoulder + 0.26, -0.04],
      0.01,
      0.005,
      3,
      0.4,
    );
    structure.box(
      "kohle",
      [0.035, 0.035, 0.03],
      [side * headRadius * 0.38, headY + headRadius * 0.25, headRadius * 0.84],
      { shade: 0.2 },
    );
  }
  if (isLow) return structure.parts();
  for (let i = 0; i < 3; i++) {
    const up = (i - 0.8) * 0.3;
    structure.box(
      "kohle",
      [0.04, 0.04, 0.03],
      [0, bodyY + Math.sin(up) * bodyRadius, Math.cos(up) * bodyRadius - 0.01],
      { shade: 0.2 },
    );
  }
  // The scarf lies where the head sinks into the body, and one end hangs down over the belly.
  const between = headY - bodyY;
  const neckUp = (between ** 2 + bodyRadius ** 2 - headRadius ** 2) / (2 * between);
  const neck = Math.sqrt(bodyRadius ** 2 - neckUp ** 2);
  turned(
    structure,
    "schal",
    [
      [neck, -0.07],
      [neck + 0.075, -0.035],
      [neck + 0.075, 0.03],
      [neck + 0.01, 0.065],
    ],
    [0, bodyY + neckUp, 0],
    round,
    0.45,
  );
  const onBelly = (x: number, up: number): Point => [
    x,
    bodyY + Math.sin(up) * (bodyRadius + 0.02),
    Math.sqrt((Math.cos(up) * (bodyRadius + 0.02)) ** 2 - x ** 2),
  ];
  const drop = [0.05, 0.35, 0.65, Math.asin(neckUp / bodyRadius)];
  for (let i = 1; i < drop.length; i++) {
    const [from, to] = [drop[i - 1], drop[i]];
    structure.face(
      "schal",
      [onBelly(0.06, from), onBelly(0.16, from), onBelly(0.15, to), onBelly(0.05, to)],
      0.42 + 0.05 * i,
    );
  }
  return structure.parts();
}

interface Sledge {
  length: number;
  width: number;
  height: number;
  slats: number;
}

export const sledges: Record<string, Sledge> = {
  na_schlitten: { length: 1.1, width: 0.44, height: 0.39, slats: 5 },
  na_schlitten_lang: { length: 1.6, width: 0.49, height: 0.47, slats: 7 },
};

/** Bent runners that rise in front, and slats across. */
export function sledge(name: string, { length, width, height, slats }: Sledge, isLow: boolean): Part[] {
  const structure = new Structure(
    { holz_schlitten: [0x5a3c20, 0xb07c48, 0xdcb07c] as Ramp, metall_kufe: metal.zinc },
    chance(name),
  );
  const { chance: draw } = structure;
  const [half, seat, back, front] = [width / 2 - 0.03, height * 0.66, -length / 2, length / 2];
  for (const side of [-1, 1]) {
    const x = side * half;
    const bend: Point[] = [
      [x, 0.02, back],
      [x, 0.02, front - 0.26],
      [x, 0.08, front - 0.09],
      [x, height * 0.55, front - 0.02],
      [x, height - 0.03, front - 0.1],
    ];
    const line = isLow ? [bend[0], bend[1], bend[3], bend[4]] : bend;
    structure.add(
      "metall_kufe",
      shaded(
        tube(
          line,
          line.map(() => 0.021),
          isLow ? 3 : 5,
        ),
        () => 0.5,
      ),
    );
    pole(
      structure,
      "holz_schlitten",
      [x, seat, back + 0.03],
      [x, seat + 0.02, front - 0.05],
      0.02,
      0.02,
      isLow ? 3 : 5,
      0.5,
    );
    for (const z of [back + 0.16, front - 0.4])
      pole(structure, "holz_schlitten", [x, 0.02, z], [x * 0.95, seat, z], 0.018, 0.018, isLow ? 3 : 4, 0.4);
  }
  const count = isLow ? 1 : slats;
  const deck = length - 0.16;
  for (let i = 0; i < count; i++) {
    const wide = isLow ? width - 0.04 : width / count - 0.012;
    const x = ((i - (count - 1) / 2) * (width - 0.03)) / count;
    structure.box("holz_schlitten", [wide, 0.022, deck], [x, seat + 0.02, -0.06], { shade: draw.between(0.48, 0.7) });
  }
  if (!isLow)
    for (const z of [back + 0.16, front - 0.4])
      structure.box("holz_schlitten", [width - 0.05, 0.035, 0.045], [0, seat - 0.02, z], { shade: 0.35 });
  pole(
    structure,
    "holz_schlitten",
    [-half, height - 0.03, front - 0.1],
    [half, height - 0.03, front - 0.1],
    0.018,
    0.018,
    4,
    0.5,
  );
  return structure.parts();
}

/** A heap of snow that was shovelled from a path. */
export function snowHeap(name: string, isLow: boolean): Part[] {
  const structure = new Structure({ schnee: snow }, chance(name));
  structure.within(placed({ scaled: [1, 1, 0.78] }), () =>
    ragged(
      structure,
      "schnee",
      isLow
        ? [
            [0.9, 0],
            [0.55, 0.38],
            [0.001, 0.52],
          ]
        : [
            [0.9, 0],
            [0.8, 0.16],
            [0.56, 0.36],
            [0.28, 0.49],
            [0.001, 0.52],
          ],
      isLow ? 9 : 15,
      0.06,
    ),
  );
  return structure.parts();
}
