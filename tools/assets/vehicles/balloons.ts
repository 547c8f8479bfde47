import { metal, timber } from "../kit/building/colours";
import { roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { type Point, unit } from "../kit/vectors";

interface Balloon {
  height: number;
  radius: number;
  cloth: readonly [Ramp, Ramp, Ramp];
  /** Which cloth a gore has at this row, counted from the top. */
  pattern: (gore: number, row: number) => 0 | 1 | 2;
}

const red: Ramp = [0x6e1a16, 0xb8362c, 0xe07a66];
const yellow: Ramp = [0x96691a, 0xe0aa3a, 0xf6d888];
const blue: Ramp = [0x1c3a5c, 0x356a9c, 0x7faed0];
const white: Ramp = [0x96948c, 0xe2ded2, 0xfaf7ee];

export const balloons: Record<string, Balloon> = {
  nb_ballon_bunt: {
    height: 22,
    radius: 8,
    cloth: [red, yellow, blue],
    pattern: (gore, row) => ((Math.floor(gore / 2) + (row > 3 && row < 9 ? 1 : 0)) % 3) as 0 | 1 | 2,
  },
  nb_ballon_streifen: {
    height: 21,
    radius: 7.75,
    cloth: [white, red, blue],
    pattern: (gore, row) => (row === 6 || row === 7 ? 2 : ((Math.floor(gore / 2) % 2) as 0 | 1)),
  },
};

/** Ready to rise from a meadow: cloth sewn of gores above a wicker basket. */
export function balloon(name: string, { height, radius, cloth, pattern }: Balloon, isLow: boolean): Part[] {
  const structure = new Structure(
    {
      stoff_a: cloth[0],
      stoff_b: cloth[1],
      stoff_c: cloth[2],
      korb: timber.brown,
      seil: timber.dark,
      metall_brenner: metal.zinc,
    },
    chance(name),
  );
  const materials = ["stoff_a", "stoff_b", "stoff_c"] as const;
  const [gores, rows, mouth] = [isLow ? 12 : 24, isLow ? 7 : 14, 3.4];
  const middle = height - radius;
  // A ball above, a cone with a soft belly below.
  const ringAt = (share: number): readonly [number, number] => {
    const turn = share * 1.5;
    if (share <= 1.05) return [Math.sin(turn) * radius, middle + Math.cos(turn) * radius];
    const down = (share - 1.05) / 0.95;
    return [radius * (1 - 0.86 * down ** 1.35), middle - 0.04 * radius - (middle - mouth - 0.04 * radius) * down];
  };
  const corner = (gore: number, row: number): Point => {
    const [wide, y] = ringAt((2 * row) / rows);
    const turn = (gore / gores) * 2 * Math.PI;
    return [Math.sin(turn) * wide, y, Math.cos(turn) * wide];
  };
  // One normal for all faces that meet in a corner: far away the program swells thin things along their normals, and
  // flat gores would gape.
  const outwards = (gore: number, row: number): Point => {
    const [[upperWide, upperY], [lowerWide, lowerY]] = [-0.01, 0.01].map((step) =>
      ringAt(Math.max(0, (2 * row) / rows + step)),
    );
    const turn = (gore / gores) * 2 * Math.PI;
    return unit([
      Math.sin(turn) * (upperY - lowerY),
      row === 0 ? 1 : lowerWide - upperWide,
      Math.cos(turn) * (upperY - lowerY),
    ]);
  };
  for (let gore = 0; gore < gores; gore++) {
    for (let row = 0; row < rows; row++) {
      const material = materials[pattern((gore * 24) / gores, (row * 14) / rows)];
      const corners: [number, number][] = [
        [gore, row + 1],
        [gore + 1, row + 1],
        [gore + 1, row],
        [gore, row],
      ];
      // Gores meet at the top, so their uppermost faces are triangles.
      if (row === 0) corners.splice(2, 1);
      structure.face(
        material,
        corners.map((place) => corner(...place)),
        0.56 + (gore % 2 ? 0.03 : -0.03),
        corners.map((place) => outwards(...place)),
      );
    }
  }
  structure.box("korb", [1.5, 1.1, 1.2], [0, 0, 0], { shade: 0.5 });
  const [wide] = ringAt(2);
  // Four uprights carry the burner's frame, and the cloth hangs on its corners.
  const [frameX, frameZ, frameY] = [0.56, 0.42, 2.2];
  for (const x of [-1, 1]) {
    for (const z of [-1, 1]) {
      const corner: Point = [x * frameX, frameY, z * frameZ];
      if (!isLow) pole(structure, "metall_brenner", [x * 0.7, 1.1, z * 0.55], corner, 0.035, 0.035, 4, 0.35);
      pole(
        structure,
        "seil",
        isLow ? [x * 0.7, 1.1, z * 0.55] : corner,
        [x * wide * 0.68, mouth + 0.05, z * wide * 0.68],
        0.03,
        0.03,
        3,
        0.4,
      );
    }
  }
  if (isLow) {
    structure.box("metall_brenner", [2 * frameX, 0.12, 2 * frameZ], [0, frameY - 0.06, 0], { shade: 0.35 });
    return structure.parts();
  }
  structure.box("korb", [1.6, 0.1, 1.3], [0, 1.06, 0], { shade: 0.3 });
  for (const side of [-1, 1]) {
    structure.box("metall_brenner", [2 * frameX + 0.07, 0.07, 0.07], [0, frameY - 0.035, side * frameZ], {
      shade: 0.45,
    });
    structure.box("metall_brenner", [0.07, 0.07, 2 * frameZ], [side * frameX, frameY - 0.035, 0], { shade: 0.45 });
    // A pair of burners stands on a bar across the frame.
    roundWall(structure, "metall_brenner", {
      rings: [
        [0.07, -0.16],
        [0.07, 0.06],
        [0.15, 0.12],
        [0.17, 0.42],
        [0.12, 0.42],
        [0.001, 0.2],
      ],
      sides: 8,
      shade: (row) => [0.3, 0.4, 0.7, 0.5, 0.1][row],
      at: [side * 0.22, frameY, 0],
    });
  }
  structure.box("metall_brenner", [2 * frameX, 0.07, 0.1], [0, frameY - 0.035, 0], { shade: 0.35 });
  return structure.parts();
}
