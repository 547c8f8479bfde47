import { bags, flagPairs, tops } from "../../../src/world/scenery/people/personPalettes";
import { Structure } from "../kit/building/structure";
import { pole, turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { addVertex, emptyMesh, type Mesh, placed, shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import { around, type Ramp } from "../kit/ramp";
import type { Bone } from "../kit/skeleton";
import { cross, minus, type Point, plus, times, unit } from "../kit/vectors";

export type Carried = "flag" | "signal" | "sign" | "camera" | "chair" | "scarf" | "backpack";

/** Colours that the program never replaces, for eyes and things: black, wood, white. */
export const plain: Ramp = [0x17110e, 0x35261c, 0xe9e4de];
const [wood, white] = [0.66, 0.95];

const paints = {
  flag: around(flagPairs[0][0], 0.6, 1.12),
  flag_b: around(flagPairs[0][1], 0.6, 1.06),
  signal: around(0xf0c020, 0.6, 1.1),
  plain,
  red: around(0xc42a22, 0.6, 1.15),
  camera: [0x0c0d0f, 0x232529, 0x4a4d53],
  scarf: around(tops[0], 0.6, 1.12),
  bag: around(bags[1], 0.6, 1.15),
} as const;

interface Holding {
  /** How far a flag reaches above the ground. */
  topM: number;
  /** Size of the bearer against the standard figure (`bodyM`). */
  scale: number;
  isLow: boolean;
}

/**
 * Builds what somebody holds, wears or sits on. Each thing moves with one bone: flags and signs with the right hand, a
 * camera with the head.
 */
export function carried(
  name: string,
  what: Carried,
  skeleton: readonly Bone[],
  { topM, scale, isLow }: Holding,
): Part[] {
  const at = (bone: string) => skeleton.find((other) => other.name === bone)!.at;
  const structure = new Structure(paints, chance(name));
  const fist = times(plus(at("hand_r"), at("middle_01_r")), 0.5);
  const cloth = what === "flag" || what === "signal" ? flag(structure, name, fist, topM, what === "signal", isLow) : [];
  if (what === "camera") camera(structure, plus(at("Head"), times([0, 0.09, 0.135], scale)), isLow);
  else if (what === "chair")
    structure.within(placed({ at: [0, 0, at("pelvis")[2]], scaled: scale }), () => {
      chair(structure, isLow);
    });
  else if (what === "sign") paddle(structure, fist, isLow);
  else if (what === "scarf") scarf(structure, at("neck_01"), scale, isLow);
  else if (what === "backpack") backpack(structure, at("spine_03"), scale, isLow);
  const joint = skeleton.findIndex(
    ({ name: bone }) =>
      bone === ({ camera: "Head", chair: "root", scarf: "neck_01", backpack: "spine_03" }[what as string] ?? "hand_r"),
  );
  return [...structure.parts(), ...cloth].map((part) => ({
    ...part,
    skin: {
      joints: part.mesh.shades.flatMap(() => [joint, 0, 0, 0]),
      weights: part.mesh.shades.flatMap(() => [1, 0, 0, 0]),
    },
  }));
}

type Things = Structure<keyof typeof paints>;

/** A pole, and the cloth that flies from it over its bearer's head. */
function flag(structure: Things, name: string, fist: Point, topM: number, isSignal: boolean, isLow: boolean): Part[] {
  const top: Point = [fist[0] - 0.07, topM, fist[2] + 0.02];
  const along = (y: number): Point => plus(fist, times(minus(top, fist), (y - fist[1]) / (topM - fist[1])));
  pole(structure, "plain", along(fist[1] - 0.22), top, 0.013, 0.01, isLow ? 3 : 5, wood);
  const [lengthM, heightM] = [0.88, 0.54];
  const place = (across: number, down: number): Point => {
    const [x, y, z] = along(topM - 0.03 - heightM * down);
    // Waves run along the cloth and grow; its free end sinks.
    return [
      x + lengthM * across * (1 - 0.05 * down),
      y - 0.1 * across ** 1.5,
      z + 0.075 * across ** 0.6 * Math.sin(8.5 * across + 1.2 * down),
    ];
  };
  // Flags of men have a cross, others three stripes, signals neither.
  const hasCross = name.endsWith("_m");
  const columns = isLow ? [0, 0.28, 0.45, 1] : [0, 0.09, 0.18, 0.28, 0.365, 0.45, 0.54, 0.63, 0.72, 0.81, 0.9, 1];
  const rows = isSignal ? [0, 0.5, 1] : [0, 0.35, 0.65, 1];
  const isSecond = (column: number, row: number) =>
    row === 1 || (hasCross && columns[column] >= 0.28 && columns[column] < 0.45);
  const cloth = (isWanted: (column: number, row: number) => boolean): Mesh => {
    const mesh = emptyMesh();
    for (const side of [1, -1]) {
      const first = mesh.shades.length;
      for (const across of columns) {
        for (const down of rows) {
          const [right, up] = [
            minus(place(across + 0.01, down), place(Math.max(0, across - 0.01), down)),
            minus(place(across, down - 0.01), place(across, down + 0.01)),
          ];
          const out = times(unit(cross(right, up)), side);
          addVertex(mesh, plus(place(across, down), times(out, 0.004)), out, 0.6);
        }
      }
      for (let column = 0; column < columns.length - 1; column++) {
        for (let row = 0; row < rows.length - 1; row++) {
          if (!isWanted(column, row)) continue;
          const [high, low] = [first + column * rows.length + row, first + column * rows.length + row + 1];
          const [highRight, lowRight] = [high + rows.length, low + rows.length];
          mesh.indices.push(
            ...(side > 0
              ? [low, lowRight, highRight, low, highRight, high]
              : [low, highRight, lowRight, low, high, highRight]),
          );
        }
      }
    }
    return mesh;
  };
  if (isSignal) return [{ material: "signal", paint: { ramp: paints.signal }, mesh: cloth(() => true) }];
  return [
    { material: "flag", paint: { ramp: paints.flag }, mesh: cloth((column, row) => !isSecond(column, row)) },
    { material: "flag_b", paint: { ramp: paints.flag_b }, mesh: cloth(isSecond) },
  ];
}

/** A red disc with a white rim on a short stick. */
function paddle(structure: Things, fist: Point, isLow: boolean): void {
  const [radius, round] = [0.15, isLow ? 8 : 16];
  const middle: Point = [fist[0] - 0.02, fist[1] + 0.3, fist[2] + 0.01];
  pole(
    structure,
    "plain",
    [fist[0], fist[1] - 0.12, fist[2]],
    [middle[0], middle[1] - radius + 0.02, middle[2]],
    0.014,
    0.014,
    isLow ? 3 : 5,
    white - 0.1,
  );
  const disc = (material: "red" | "plain", size: number, z: number) => {
    const rim = Array.from({ length: round }, (_, i): Point => {
      const turn = (i / round) * 2 * Math.PI;
      return [middle[0] + size * Math.sin(turn), middle[1] + size * Math.cos(turn), middle[2] + z];
    });
    structure.face(material, z > 0 ? rim.reverse() : rim, material === "red" ? 0.6 : white);
  };
  for (const side of [1, -1]) {
    disc("plain", radius, 0.006 * side);
    disc("red", radius * 0.76, 0.011 * side);
  }
}

function camera(structure: Things, [x, y, z]: Point, isLow: boolean): void {
  structure.box("camera", [0.14, 0.09, 0.06], [x, y - 0.045, z + 0.02]);
  if (!isLow) structure.box("camera", [0.055, 0.028, 0.05], [x, y + 0.045, z + 0.02], { shade: 0.6, without: "-y" });
  const lens = [
    [0.034, 0],
    [0.036, 0.08],
    [0.045, 0.085],
    [0.045, 0.18],
    ...(isLow ? [] : [[0.034, 0.175] as const]),
    [0, isLow ? 0.18 : 0.16],
  ] as const;
  turned(structure, "camera", lens, [x, y, z + 0.05], isLow ? 4 : 10, 0.4, [Math.PI / 2, 0, 0]);
}

/** Wound around the neck, with both ends on the chest. */
function scarf(structure: Things, neck: Point, scale: number, isLow: boolean): void {
  structure.within(placed({ at: neck, scaled: scale, turned: [0.25, 0, 0] }), () => {
    const wound = isLow
      ? ([
          [0.1, -0.02],
          [0.09, 0.07],
        ] as const)
      : ([
          [0.085, -0.03],
          [0.112, -0.01],
          [0.108, 0.035],
          [0.095, 0.065],
          [0.07, 0.07],
        ] as const);
    turned(structure, "scarf", wound, [0, 0, 0.01], isLow ? 5 : 12, 0.6);
    for (const [x, lengthM] of isLow
      ? ([[0.03, 0.3]] as const)
      : ([
          [0.05, 0.32],
          [-0.03, 0.25],
        ] as const)) {
      structure.box("scarf", [0.075, lengthM, 0.022], [x, -lengthM, 0.115], {
        shade: 0.5,
        without: isLow ? "+y-y-z" : "+y",
      });
    }
  });
}

function backpack(structure: Things, chest: Point, scale: number, isLow: boolean): void {
  structure.within(placed({ at: chest, scaled: scale }), () => {
    structure.box("bag", [0.28, 0.4, 0.15], [0, -0.26, -0.2], { shade: 0.5, without: isLow ? "+z-y" : "" });
    if (isLow) return;
    structure.box("bag", [0.22, 0.18, 0.05], [0, -0.23, -0.295], { shade: 0.7 });
    structure.box("bag", [0.24, 0.05, 0.12], [0, 0.14, -0.19], { shade: 0.8, without: "-y" });
    for (const side of [1, -1]) {
      const strap: Point[] = [
        [0.1, 0.1, -0.14],
        [0.105, 0.155, -0.04],
        [0.105, 0.12, 0.07],
        [0.11, 0.02, 0.125],
        [0.125, -0.1, 0.115],
        [0.15, -0.2, 0.02],
        [0.13, -0.24, -0.12],
      ];
      structure.add(
        "bag",
        shaded(
          tube(
            strap.map(([x, y, z]) => [side * x, y, z]),
            strap.map(() => 0.016),
            4,
          ),
          () => 0.3,
        ),
      );
    }
  });
}

/** A folding chair of slats, as they stand in front of every inn. */
function chair(structure: Things, isLow: boolean): void {
  const seatM = 0.42;
  structure.box("plain", [0.4, 0.025, 0.4], [0, seatM - 0.025, 0.05], { shade: wood });
  for (const x of [-0.18, 0.18]) {
    structure.box("plain", [0.028, seatM - 0.025, 0.028], [x, 0, 0.22], { shade: 0.3, without: "+y-y" });
    structure.box("plain", [0.028, 0.84, 0.028], [x, 0, -0.17], { shade: 0.3, without: isLow ? "+y-y" : "-y" });
  }
  for (const y of isLow ? [0.72] : [0.6, 0.74])
    structure.box("plain", [0.38, 0.08, 0.018], [0, y, -0.17], { shade: wood, without: isLow ? "+x-x-y" : "" });
}

/** A round table with two cups. */
export function cafeTable(name: string, isLow: boolean): Part[] {
  const structure = new Structure(paints, chance(name));
  const round = isLow ? 8 : 18;
  turned(
    structure,
    "plain",
    [
      [0, 0.715],
      [0.37, 0.715],
      [0.375, 0.73],
      [0.37, 0.74],
      [0, 0.74],
    ].slice(isLow ? 1 : 0) as [number, number][],
    [0, 0, 0],
    round,
    wood,
  );
  const leg = isLow
    ? ([
        [0.2, 0],
        [0.025, 0.04],
        [0.025, 0.72],
      ] as const)
    : ([
        [0.22, 0],
        [0.22, 0.015],
        [0.05, 0.04],
        [0.025, 0.08],
        [0.025, 0.7],
        [0.12, 0.715],
      ] as const);
  turned(structure, "camera", leg, [0, 0, 0], isLow ? 4 : 12);
  if (!isLow) {
    for (const [x, z] of [
      [-0.14, 0.12],
      [0.15, -0.1],
    ] as const) {
      turned(
        structure,
        "plain",
        [
          [0, 0.742],
          [0.05, 0.742],
          [0.07, 0.75],
          [0.03, 0.748],
          [0.042, 0.79],
          [0.038, 0.79],
          [0.02, 0.76],
          [0, 0.76],
        ],
        [x, 0, z],
        10,
        white - 0.1,
      );
    }
  }
  return structure.parts();
}
