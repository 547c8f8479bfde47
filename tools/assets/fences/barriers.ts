import { metal } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";

/**
 * A folded band of zinc on posts, which stand 2 m apart, also from one piece to the next. The road is on its +z side.
 */
export function guardrail(name: string): Part[] {
  const structure = new Structure(
    {
      metall_planke: metal.zinc,
      metall_pfosten: [0x42484b, 0x767d80, 0xa3a9ab],
      lack_rueckstrahler: [0x8a2a10, 0xf0a030, 0xffd070],
    },
    chance(name),
  );
  const [half, height] = [2, 0.76];
  const fold = [
    [-0.155, 0.06],
    [-0.13, 0.15],
    [-0.05, 0.15],
    [-0.02, 0.07],
    [0.02, 0.07],
    [0.05, 0.15],
    [0.13, 0.15],
    [0.155, 0.06],
  ] as const;
  const middle = height - 0.155;
  for (let i = 1; i < fold.length; i++) {
    const [[fromUp, fromOut], [toUp, toOut]] = [fold[i - 1], fold[i]];
    // Rain has washed the upper folds, so they are lighter.
    const light = 0.5 + 2.2 * (fromOut - toOut) + 0.35 * (fromUp + toUp);
    for (const [left, right] of [
      [-half, 0],
      [0, half],
    ]) {
      const corners: Point[] = [
        [left, middle + fromUp, fromOut],
        [right, middle + fromUp, fromOut],
        [right, middle + toUp, toOut],
        [left, middle + toUp, toOut],
      ];
      const own = light + structure.chance.between(-0.03, 0.03);
      structure.face("metall_planke", corners, own);
      structure.face("metall_planke", corners.map(([x, y, z]): Point => [x, y, z - 0.012]).reverse(), own - 0.2);
    }
  }
  for (const x of [-1, 1]) {
    structure.box("metall_pfosten", [0.1, height - 0.06, 0.05], [x, 0, -0.14], { shade: 0.45, without: "-y" });
    structure.box("metall_pfosten", [0.06, 0.18, 0.19], [x, middle - 0.09, -0.02], { shade: 0.4, without: "-z+z" });
    structure.box("lack_rueckstrahler", [0.05, 0.05, 0.012], [x, middle - 0.025, 0.078], {
      shade: 0.6,
      without: "-z-x+x-y+y",
    });
  }
  return structure.parts();
}

/** A bent tube with bars, hooked to the next one: along finishes and village festivals. */
export function crowdBarrier(name: string): Part[] {
  const structure = new Structure({ metall_gitter: metal.zinc }, chance(name));
  const [half, height, low, bars] = [1.13, 1.08, 0.2, 11];
  const frame: Point[] = [
    [-half, 0.06, 0],
    [-half, height - 0.12, 0],
    [-half + 0.11, height, 0],
    [half - 0.11, height, 0],
    [half, height - 0.12, 0],
    [half, 0.06, 0],
  ];
  structure.add(
    "metall_gitter",
    shaded(
      tube(
        frame,
        frame.map(() => 0.021),
        4,
      ),
      (_, [x, up]) => 0.5 + 0.2 * up + 0.1 * x,
    ),
  );
  pole(structure, "metall_gitter", [-half, low, 0], [half, low, 0], 0.016, 0.016, 3, 0.45);
  for (let i = 1; i <= bars; i++) {
    const x = -half + (2 * half * i) / (bars + 1);
    pole(
      structure,
      "metall_gitter",
      [x, low, 0],
      [x, height, 0],
      0.009,
      0.009,
      3,
      0.5 + structure.chance.between(-0.08, 0.08),
    );
  }
  // One foot has been bent by a van.
  const feet = [
    [-half + 0.1, 0],
    [half - 0.1, 0.08],
  ];
  for (const [x, turn] of feet)
    structure.box("metall_gitter", [0.05, 0.035, 0.6], [x, 0, 0], {
      turned: [0, turn, 0],
      shade: 0.4,
      without: "-y-z",
    });
  for (const [x, turn] of feet)
    structure.box("metall_gitter", [0.03, low, 0.03], [x - turn, 0.02, 0], { shade: 0.42, without: "-y+y-z" });
  return structure.parts();
}

/** Red and white boards on two trestles, where a road is closed. */
export function stripedBarrier(name: string): Part[] {
  const structure = new Structure(
    {
      lack_rot: [0x5f1811, 0xb6291c, 0xd85a48],
      lack_weiss: [0x8f8d86, 0xe3e1da, 0xffffff],
      lack_bock: [0x5a452c, 0xa0855e, 0xcfb68c],
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const [half, height] = [0.8, 1.01];
  for (const [low, high, stripes, slant] of [
    [height - 0.2, height, 8, 0.1],
    [0.5, 0.62, 6, 0.06],
  ]) {
    const edge = (i: number, lean: number) =>
      i === 0 ? -half : i === stripes ? half : -half + (2 * half * i) / stripes + lean;
    for (let i = 0; i < stripes; i++) {
      const corners: Point[] = [
        [edge(i, -slant), low, 0.075],
        [edge(i + 1, -slant), low, 0.075],
        [edge(i + 1, slant), high, 0.075],
        [edge(i, slant), high, 0.075],
      ];
      const paint = i % 2 ? "lack_weiss" : "lack_rot";
      structure.face(paint, corners, draw.between(0.45, 0.62));
      structure.face(paint, corners.map(([x, y]): Point => [x, y, 0.05]).reverse(), draw.between(0.4, 0.5));
    }
    structure.box("lack_weiss", [2 * half, high - low, 0.025], [0, low, 0.0625], { shade: 0.5, without: "-z+z-y" });
  }
  for (const x of [-0.56, 0.56]) {
    for (const side of [-1, 1]) {
      const legs = [
        [-0.03, 0.03],
        [0.03, 0.03],
        [0.03, -0.03],
        [-0.03, -0.03],
      ] as const;
      const [foot, head] = [
        [0, side * 0.27],
        [height - 0.06, side * 0.02],
      ].map(([y, z]) => legs.map(([out, deep]): Point => [x + out, y, z + deep]));
      legs.forEach((_, i) => {
        const next = (i + 1) % legs.length;
        structure.face("lack_bock", [foot[i], foot[next], head[next], head[i]], draw.between(0.35, 0.6));
      });
    }
  }
  return structure.parts();
}
