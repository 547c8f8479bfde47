import { metal, timber } from "../kit/building/colours";
import { onRound } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed, shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

/** White, with a red head; the field for its number is empty. */
export function kilometreStone(name: string): Part[] {
  const structure = new Structure(
    {
      putz_weiss: [0x6f6a5e, 0xd6d2c6, 0xf4f1e8] as Ramp,
      lack_kopf: [0x5c1710, 0xac2c1e, 0xd25a48] as Ramp,
      fundament: [0x4a463f, 0x837d72, 0xaaa498] as Ramp,
      lack_feld: [0x8f8d86, 0xefede6, 0xffffff] as Ramp,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [half, deep, height, red] = [0.135, 0.09, 0.74, 0.5];
  const side = (from: Point, to: Point, material: "putz_weiss" | "lack_kopf", shade: number) =>
    structure.face(
      material,
      [
        [from[0], from[1], deep],
        [from[0], from[1], -deep],
        [to[0], to[1], -deep],
        [to[0], to[1], deep],
      ],
      shade,
    );
  const steps = 8;
  const head = Array.from({ length: steps + 1 }, (_, i): Point => [
    Math.cos((i / steps) * Math.PI) * half,
    height - half + Math.sin((i / steps) * Math.PI) * half,
    0,
  ]);
  const outline: Point[] = [[half, red, 0], ...head, [-half, red, 0]];
  for (let i = 1; i < outline.length; i++) {
    const round = Math.max(0, Math.min(1, (i - 1.5) / steps));
    side(outline[i - 1], outline[i], "lack_kopf", 0.45 + 0.25 * Math.sin(round * Math.PI) + draw.between(-0.04, 0.04));
  }
  structure.face(
    "lack_kopf",
    outline.map(([x, y]): Point => [x, y, deep]),
    0.52,
  );
  structure.face("lack_kopf", outline.map(([x, y]): Point => [x, y, -deep]).reverse(), 0.46);
  // Splashed with mud below, where no grass hides it.
  for (const [low, high, shade] of [
    [0.06, 0.17, 0.26],
    [0.17, 0.3, 0.5],
    [0.3, red, 0.62],
  ]) {
    structure.box("putz_weiss", [2 * half, high - low, 2 * deep], [0, low, 0], { shade, without: "-y+y" });
  }
  for (const turn of [0, Math.PI]) {
    structure.within(placed({ turned: [0, turn, 0] }), () =>
      structure.box("lack_feld", [0.17, 0.15, 0.004], [0, 0.31, deep + 0.002], { shade: 0.7, without: "-z-y+y-x+x" }),
    );
  }
  structure.box("fundament", [0.3, 0.06, 0.25], [0, 0, 0], { turned: [0, 0.02, 0], shade: 0.4, without: "-y" });
  return structure.parts();
}

/** Slats around a tin bucket, below a lid that keeps out rain and crows. */
export function litterBin(name: string): Part[] {
  const structure = new Structure(
    { holz_latten: timber.brown, metall_eimer: metal.green, metall_dunkel: metal.iron },
    chance(name),
  );
  const { chance: draw } = structure;
  const [radius, height, rim, slats] = [0.2, 0.97, 0.72, 12];
  const bucket = [
    [0.001, 0.1],
    [radius - 0.025, 0.1],
    [radius - 0.02, rim],
    [radius - 0.05, rim],
    [radius - 0.06, rim - 0.12],
    [0.001, rim - 0.12],
  ] as const;
  turned(structure, "metall_dunkel", bucket, [0, 0, 0], 10, 0.1);
  for (let i = 0; i < slats; i++) {
    structure.within(onRound(((i + 0.5) / slats) * 2 * Math.PI, radius, 0), () => {
      structure.box("holz_latten", [0.082, 0.58 + draw.between(-0.005, 0.005), 0.02], [0, 0.1, 0], {
        shade: draw.between(0.38, 0.66),
        without: "-z-y",
      });
    });
  }
  for (const y of [0.18, 0.58])
    turned(
      structure,
      "metall_eimer",
      [
        [radius + 0.014, 0],
        [radius + 0.016, 0.03],
      ],
      [0, y, 0],
      12,
      0.45,
    );
  for (const side of [-1, 1])
    structure.box("metall_eimer", [0.03, height - 0.08, 0.045], [side * (radius + 0.03), 0, 0], {
      shade: 0.42,
      without: "-y+y",
    });
  turned(
    structure,
    "metall_eimer",
    [
      [0.24, 0],
      [0.245, 0.025],
      [0.2, 0.065],
      [0.001, 0.1],
    ],
    [0, height - 0.1, 0],
    12,
    0.42,
  );
  turned(
    structure,
    "metall_dunkel",
    [
      [0.001, 0.02],
      [0.235, 0],
    ],
    [0, height - 0.1, 0],
    6,
    0.05,
  );
  structure.box("metall_eimer", [0.48, 0.03, 0.09], [0, 0, 0], { shade: 0.35, without: "-y" });
  return structure.parts();
}

/** Three hoops to lean bikes against. */
export function bikeRack(name: string): Part[] {
  const structure = new Structure({ metall_buegel: metal.zinc, metall_platte: metal.iron }, chance(name));
  const [height, half, radius, pipe] = [0.99, 0.375, 0.16, 0.024];
  for (const x of [-0.95, 0, 0.95]) {
    const bend = (side: number) =>
      [0, 1, 2, 3].map((i): Point => {
        const turn = ((i / 3) * Math.PI) / 2;
        return [x, height - pipe - radius + Math.sin(turn) * radius, side * (half - radius + Math.cos(turn) * radius)];
      });
    const line: Point[] = [[x, 0, half], ...bend(1), ...bend(-1).reverse(), [x, 0, -half]];
    structure.add(
      "metall_buegel",
      shaded(
        tube(
          line,
          line.map(() => pipe),
          6,
        ),
        ([, y], [out, up]) => 0.5 + 0.22 * up + 0.12 * out - (y < 0.1 ? 0.12 : 0),
      ),
    );
    pole(structure, "metall_buegel", [x, 0.42, half], [x, 0.42, -half], 0.016, 0.016, 4, 0.45);
    for (const z of [-half, half])
      structure.box("metall_platte", [0.1, 0.012, 0.1], [x, 0, z * 0.98], { shade: 0.6, without: "-y-z+z" });
  }
  return structure.parts();
}
