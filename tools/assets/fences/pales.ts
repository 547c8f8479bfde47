import { timber } from "../kit/building/colours";
import { roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import { shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

/** One piece of a fence, lined up along x: its rails reach both ends, its only post stands at the left one. */
interface PaleForm {
  length: number;
  height: number;
  count: number;
  /** Heights of the two rails. */
  rails: readonly [number, number];
  wood: Ramp;
}

export const paleForms: Record<string, PaleForm> = {
  fence_a: { length: 2.4, height: 1.1, count: 13, rails: [0.28, 0.8], wood: timber.grey },
};

/** Pales split by hand: three-edged, none as tall or as straight as the next. */
export function pales(name: string, { length, height, count, rails, wood }: PaleForm): Part[] {
  const structure = new Structure({ zaun: wood }, chance(name));
  const { chance: draw } = structure;
  const post = -length / 2 + 0.07;
  structure.box("zaun", [0.12, height, 0.12], [post, 0, -0.06], {
    turned: [0.015, 0.1, 0.02],
    shade: 0.36,
    without: "-y",
  });
  for (const y of rails) structure.box("zaun", [length, 0.08, 0.06], [0, y, 0], { shade: 0.38, without: "+x-x" });
  for (let i = 0; i < count; i++) {
    const x = -length / 2 + ((i + 0.75) * length) / (count + 0.5);
    const top = height - (i % 4 === 2 ? 0.02 : draw.between(0.05, 0.2));
    const [lean, wide, shade] = [draw.between(-0.035, 0.035), draw.between(0.038, 0.058), draw.between(0.42, 0.72)];
    // Corners of a pale at the height `y`: two sides face the road, one faces away from it.
    const ring = (y: number, by: number): Point[] =>
      [
        [-wide * by, 0.035],
        [0, 0.085],
        [wide * by, 0.035],
      ].map(([out, z]): Point => [x + out + lean * y, y, z]);
    const [foot, head] = [ring(0.03, 1), ring(top, 0.45)];
    for (const [from, to, light] of [
      [0, 1, -0.06],
      [1, 2, 0.05],
      [2, 0, -0.05],
    ] as const)
      structure.face("zaun", [foot[from], foot[to], head[to], head[from]], shade + light);
  }
  return structure.parts();
}

interface PicketForm {
  length: number;
  height: number;
  count: number;
  wood: Ramp;
}

export const picketForms: Record<string, PicketForm> = {
  fence_picket: { length: 1.8, height: 1.05, count: 12, wood: [0x8c877b, 0xd8d4c8, 0xf2efe6] },
};

/** Sawn boards with pointed heads, painted once and not lately. */
export function pickets(name: string, { length, height, count, wood }: PicketForm): Part[] {
  const structure = new Structure({ zaun: wood }, chance(name));
  const { chance: draw } = structure;
  structure.box("zaun", [0.09, height - 0.06, 0.09], [-length / 2 + 0.05, 0, -0.03], { shade: 0.5, without: "-y" });
  for (const y of [0.25, 0.74])
    structure.box("zaun", [length, 0.08, 0.035], [0, y, 0.025], { shade: 0.42, without: "+x-x" });
  for (let i = 0; i < count; i++) {
    const x = -length / 2 + ((i + 0.5) * length) / count;
    const [half, lean, shade, top] = [
      0.036,
      draw.between(-0.012, 0.012),
      draw.between(0.48, 0.76),
      height - (i === 4 ? 0 : draw.between(0, 0.025)),
    ];
    const outline: Point[] = [
      [x - half, 0.06, 0.05],
      [x + half, 0.06, 0.05],
      [x + half + lean, top - 0.06, 0.05],
      [x + lean, top, 0.05],
      [x - half + lean, top - 0.06, 0.05],
    ];
    structure.face("zaun", outline, shade);
    structure.face("zaun", outline.map(([at, y]): Point => [at, y, 0.045]).reverse(), shade - 0.1);
  }
  return structure.parts();
}

interface RailForm {
  length: number;
  height: number;
  rails: number;
  wood: Ramp;
}

export const railForms: Record<string, RailForm> = {
  fence_rail: { length: 2.6, height: 1.15, rails: 3, wood: timber.grey },
};

/** Half trunks on a round post, as around pastures. */
export function rails(name: string, { length, height, rails: count, wood }: RailForm): Part[] {
  const structure = new Structure({ zaun: wood }, chance(name));
  const { chance: draw } = structure;
  const post = tube(
    [
      [-length / 2 + 0.09, 0, -0.03],
      [-length / 2 + 0.1, height - 0.02, -0.035],
    ],
    [0.085, 0.075],
    6,
  );
  structure.add(
    "zaun",
    shaded(post, ([, y], [x]) => 0.4 + 0.15 * x - (y < 0.3 ? 0.14 : 0)),
  );
  for (let i = 0; i < count; i++) {
    const y = height * (0.28 + (0.62 * i) / (count - 1)) - 0.06;
    // Both ends lie as high as those of the next piece; only the middle hangs.
    const middle = y - draw.between(0.01, 0.045);
    const rail = tube(
      [
        [-length / 2, y, 0.06],
        [draw.between(-0.3, 0.3), middle, 0.065],
        [length / 2, y, 0.06],
      ],
      [0.055, 0.05, 0.055],
      5,
    );
    structure.add(
      "zaun",
      shaded(rail, (_, [, up]) => 0.48 + 0.2 * up + draw.between(-0.02, 0.02)),
    );
  }
  roundWall(structure, "zaun", {
    rings: [
      [0.076, height - 0.02],
      [0.001, height],
    ],
    sides: 6,
    shade: 0.75,
    at: [-length / 2 + 0.1, 0, -0.035],
  });
  return structure.parts();
}
