import { common, metal, timber } from "../kit/building/colours";
import { disc, lying, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

type BarrelMaterial = "fass" | "holz_deckel" | "metall_reifen" | "holz_bock" | "fenster_glas";

const oak: Ramp = [0x3f2b1a, 0x87623d, 0xb58d5f];
const oldOak: Ramp = [0x362c22, 0x71604c, 0x9d8b74];

const cellar = (name: string, wood: Ramp) =>
  new Structure<BarrelMaterial>(
    {
      fass: wood,
      holz_deckel: wood,
      metall_reifen: metal.rust,
      holz_bock: timber.brown,
      fenster_glas: common.fenster_glas,
    },
    chance(name),
  );

/** A lid's boards, along x or along z, each from edge to edge; `sides` is twice an odd number. */
function lid(
  structure: Structure<BarrelMaterial>,
  radius: number,
  y: number,
  sides: number,
  isTop: boolean,
  along: "x" | "z",
): void {
  const half = sides / 2;
  const [first, opposite] = along === "x" ? [0, 0] : [(1 - half) / 2, half];
  const corner = (i: number): Point => [
    Math.sin((i / half) * Math.PI) * radius,
    y,
    Math.cos((i / half) * Math.PI) * radius,
  ];
  for (let i = first; i < first + half - (along === "x" ? 0 : 1); i++) {
    // Along x, the outermost boards end in a point.
    const board = [
      i,
      i + 1,
      ...(along === "x" && i + 1 === half ? [] : [opposite - i - 1]),
      ...(along === "x" && i === 0 ? [] : [opposite - i]),
    ].map(corner);
    structure.face("holz_deckel", isTop ? board : board.reverse(), structure.chance.between(0.48, 0.64));
  }
}

/** Staves bent over a fire, held by four hoops; the lids lie a little inside. It stands on y = 0 of its frame. */
function barrel(
  structure: Structure<BarrelMaterial>,
  radius: number,
  height: number,
  isLow: boolean,
  sides = isLow ? 7 : 14,
  boardsAlong: "x" | "z" = "x",
): void {
  const at = (share: number): readonly [number, number] => [radius * (1 - 0.2 * (2 * share - 1) ** 2), height * share];
  // Each stave is one piece of wood from lid to lid.
  const tones = Array.from({ length: sides }, () => structure.chance.between(-0.14, 0.14));
  roundWall(structure, "fass", {
    rings: (isLow ? [0, 0.5, 1] : [0, 0.24, 0.5, 0.76, 1]).map(at),
    sides,
    tones,
    spread: 0,
  });
  const inset = 0.035;
  for (const share of [0, 1]) {
    const [edge, y] = at(share);
    if (isLow) {
      disc(structure, "holz_deckel", edge, y, sides, 0.56);
      continue;
    }
    const inside = y + (share ? -inset : inset);
    const rings = [
      [edge, y],
      [edge - 0.03, y],
      [edge - 0.03, inside],
    ] as const;
    roundWall(structure, "holz_deckel", {
      rings: share ? rings : rings.toReversed(),
      sides,
      shade: 0.56,
      spread: 0.06,
    });
    lid(structure, edge - 0.03, inside, sides, share === 1, boardsAlong);
  }
  for (const share of isLow ? [0.27, 0.73] : [0.07, 0.3, 0.7, 0.93]) {
    const [low, high] = [share - 0.025, share + 0.025].map(at);
    roundWall(structure, "metall_reifen", {
      rings: [
        [low[0] + 0.009, low[1]],
        [high[0] + 0.009, high[1]],
      ],
      sides,
      shade: 0.42,
      spread: 0.06,
    });
  }
}

interface StandingBarrel {
  radius: number;
  height: number;
  wood: Ramp;
}

export const standingBarrels: Record<string, StandingBarrel> = {
  nb_fass: { radius: 0.37, height: 1, wood: oldOak },
  na_weinfass: { radius: 0.345, height: 0.92, wood: oak },
};

export function standingBarrel(name: string, { radius, height, wood }: StandingBarrel, isLow: boolean): Part[] {
  const structure = cellar(name, wood);
  barrel(structure, radius, height, isLow);
  return structure.parts();
}

/** A barrel on two beams with wedges, its lid with the tap to the road. */
export function lyingBarrel(name: string, isLow: boolean): Part[] {
  const structure = cellar(name, oak);
  structure.within(placed({ at: [0, 0.46, -0.48], turned: [Math.PI / 2, 0, 0] }), () =>
    barrel(structure, 0.38, 0.94, isLow),
  );
  for (const z of [-0.3, 0.3]) {
    structure.box("holz_bock", [0.76, 0.1, 0.1], [0, 0, z], { shade: 0.4, without: "-y" });
    if (!isLow)
      for (const side of [-1, 1])
        structure.box("holz_bock", [0.16, 0.13, 0.09], [side * 0.24, 0.09, z], {
          turned: [0, 0, side * 0.5],
          shade: 0.55,
          without: "-y",
        });
  }
  if (!isLow) structure.box("metall_reifen", [0.035, 0.035, 0.1], [0, 0.22, 0.46], { shade: 0.6 });
  return structure.parts();
}

/** A bench for a glass of wine: a plank on two small barrels, old staves as its back. */
export function barrelBench(name: string, isLow: boolean): Part[] {
  const structure = cellar(name, oak);
  for (const x of [-0.62, 0.62])
    structure.within(placed({ at: [x, 0, 0.05] }), () => barrel(structure, 0.25, 0.42, true, isLow ? 5 : 10));
  for (const [i, z] of [0.27, 0.05, -0.17].entries())
    structure.box("holz_bock", [1.88, 0.045, 0.2], [0, 0.42, z], { shade: 0.55 + 0.06 * (i % 2) });
  for (const x of [-0.75, 0.75])
    structure.box("holz_bock", [0.08, 0.62, 0.05], [x, 0.42, -0.3], {
      turned: [-0.1, 0, 0],
      shade: 0.4,
      without: "-y",
    });
  for (const y of isLow ? [0.8] : [0.66, 0.88]) {
    structure.box("fass", [1.86, isLow ? 0.25 : 0.13, 0.035], [0, y, -0.33], {
      turned: [-0.1, 0, 0],
      shade: structure.chance.between(0.5, 0.7),
    });
  }
  return structure.parts();
}

/** A tavern in a barrel 9 m long, with its door and windows to the road. */
export function giantBarrel(name: string, isLow: boolean): Part[] {
  const structure = cellar(name, oak);
  structure.within(lying([-4.46, 3.5, 0]), () => barrel(structure, 3.28, 8.92, isLow, isLow ? 10 : 18, "z"));
  for (const x of [-2.9, 2.9]) structure.box("holz_bock", [0.5, 0.9, 4.6], [x, 0, 0], { shade: 0.35, without: "-y" });
  for (const x of isLow ? [0] : [-1.9, 0, 1.9]) {
    const isDoor = x === 0;
    const [width, height, y] = isDoor ? [1.2, 2.3, 1.5] : [1, 1, 2.9];
    structure.box("holz_bock", [width + 0.3, height + 0.3, 0.9], [x, y - 0.15, 2.85], { shade: 0.85, without: "-z" });
    structure.box(isDoor ? "holz_deckel" : "fenster_glas", [width, height, 0.05], [x, y, 3.29], {
      shade: isDoor ? 0 : 0.42,
      without: "-z-y-x+x",
    });
  }
  // From afar, five steps are one block.
  if (isLow) structure.box("holz_bock", [1.7, 0.9, 0.5], [0, 0, 3], { shade: 0.45, without: "-y-z" });
  else
    for (let i = 0; i < 5; i++)
      structure.box("holz_bock", [1.7, 0.29 * (5 - i), 0.16], [0, 0, 2.75 + 0.14 * i], {
        shade: 0.45,
        without: "-y-z",
      });
  return structure.parts();
}

/** A basket of slats in a tub; the beam on the screw is turned by two. */
export function winePress(name: string, isLow: boolean): Part[] {
  const structure = cellar(name, oak);
  const sides = isLow ? 8 : 16;
  roundWall(structure, "fass", {
    rings: [
      [0.62, 0.16],
      [0.72, 0.5],
      [0.67, 0.5],
      [0.58, 0.3],
      [0.001, 0.3],
    ],
    sides,
    shade: (row) => [0.5, 0.65, 0.3, 0.25][row],
    spread: 0.1,
  });
  roundWall(structure, "metall_reifen", {
    rings: [
      [0.67, 0.3],
      [0.69, 0.36],
    ],
    sides,
    shade: 0.4,
  });
  // Upright slats get a material without a photo: in the photo of wood, the grain lies level.
  roundWall(structure, "fass", {
    rings: [
      [0.47, 0.32],
      [0.47, 0.98],
      [0.43, 0.98],
      [0.43, 0.9],
      [0.001, 0.9],
    ],
    sides,
    shade: (row) => [0.5, 0.6, 0.2, 0.55][row],
    spread: 0.22,
  });
  for (const y of isLow ? [0.64] : [0.46, 0.82])
    roundWall(structure, "metall_reifen", {
      rings: [
        [0.485, y],
        [0.485, y + 0.05],
      ],
      sides,
      shade: 0.4,
    });
  for (const turn of [0.8, 2.4, 3.9, 5.5])
    structure.box("holz_bock", [0.11, 0.3, 0.11], [Math.sin(turn) * 0.52, 0, Math.cos(turn) * 0.52], {
      shade: 0.35,
      without: "-y+y",
    });
  structure.box("holz_bock", [0.72, 0.12, 0.16], [0, 0.94, 0], { shade: 0.5 });
  roundWall(structure, "metall_reifen", {
    rings: [
      [0.04, 1],
      [0.04, 1.6],
      [0.001, 1.6],
    ],
    sides: 6,
    shade: 0.5,
  });
  structure.box("holz_bock", [1.46, 0.07, 0.07], [0, 1.36, 0], { turned: [0, 0.25, 0], shade: 0.6 });
  return structure.parts();
}
