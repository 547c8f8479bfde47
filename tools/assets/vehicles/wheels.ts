import { disc, lying, roundWall } from "../kit/building/round";
import type { Structure } from "../kit/building/structure";
import { placed } from "../kit/mesh";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

interface WheelForm {
  radius: number;
  width: number;
  /** Where the outer face of the wheel looks: 1 is +x, −1 is −x. */
  side: number;
  isLow: boolean;
  sides?: number;
}

/** Rubber with the mud of the last field. */
export const rubber: Ramp = [0x12110f, 0x2e2b27, 0x6e5f4b];

interface Tyre<Material extends string> extends WheelForm {
  tyre: Material;
  rim: Material;
  /** Number of bars on the tread, which bite into soft ground. */
  lugs?: number;
}

export function tyredWheel<Material extends string>(
  structure: Structure<Material>,
  at: Point,
  form: Tyre<Material>,
): void {
  const { tyre, rim, radius, width, side, isLow, sides = 16, lugs = 0 } = form;
  const [half, inner] = [width / 2, radius * 0.62];
  structure.within(lying(at, side), () => {
    if (isLow) {
      roundWall(structure, tyre, {
        rings: [
          [radius, -half],
          [radius, half],
        ],
        sides: 8,
        shade: 0.4,
      });
      disc(structure, tyre, radius, half, 8, 0.4);
      disc(structure, rim, inner, half + 0.02, 8, 0.5);
      // Without its inner side, a wheel would look like a thin hook to whoever looks below the floor.
      disc(structure, tyre, radius, -half, 8, 0.2);
      return;
    }
    const tread = radius - (lugs ? 0.03 : 0);
    roundWall(structure, tyre, {
      rings: [
        [inner, -half * 0.9],
        [radius * 0.93, -half],
        [tread, -half * 0.7],
        [tread, half * 0.7],
        [radius * 0.93, half],
        [inner, half * 0.9],
      ],
      sides,
      shade: (row) => (row === 2 ? 0.42 : 0.5),
      spread: 0.13,
    });
    roundWall(structure, rim, {
      rings: [
        [inner, half * 0.9],
        [inner * 0.9, half * 0.35],
        [inner * 0.36, half * 0.5],
        [0.001, half * 0.62],
      ],
      sides,
      shade: (row) => [0.2, 0.55, 0.4][row],
      spread: 0.04,
    });
    roundWall(structure, rim, {
      rings: [
        [0.001, -half * 0.5],
        [inner, -half * 0.9],
      ],
      sides,
      shade: 0.2,
    });
    for (let i = 0; i < lugs; i++) {
      const row = i % 2 ? 1 : -1;
      structure.within(placed({ turned: [0, (i / lugs) * 2 * Math.PI, 0] }), () =>
        structure.box(tyre, [0.07, half * 0.95, 0.045], [0, row * half * 0.48 - half * 0.475, tread + 0.01], {
          turned: [0, 0, row * 0.5],
          shade: 0.55,
          without: "-z+y-y",
        }),
      );
    }
  });
}

interface Spoked<Material extends string> extends WheelForm {
  wood: Material;
  iron: Material;
  spokes?: number;
}

/** Felloes below an iron band, spokes, and a hub that the wheelwright turned. */
export function spokedWheel<Material extends string>(
  structure: Structure<Material>,
  at: Point,
  form: Spoked<Material>,
): void {
  const { wood, iron, radius, width, side, isLow, sides = 14, spokes = 10 } = form;
  const half = width / 2;
  const inner = radius - Math.min(0.09, radius * 0.2);
  structure.within(lying(at, side), () => {
    const around = isLow ? 7 : sides;
    roundWall(structure, iron, {
      rings: [
        [radius, -half],
        [radius, half],
      ],
      sides: around,
      shade: 0.45,
    });
    if (isLow) {
      disc(structure, wood, radius, half, around, 0.32);
      disc(structure, wood, radius, -half, around, 0.2);
      return;
    }
    roundWall(structure, wood, {
      rings: [
        [radius, half],
        [inner, half],
        [inner, -half],
        [radius, -half],
      ],
      sides: around,
      shade: (row) => [0.6, 0.25, 0.45][row],
      spread: 0.08,
    });
    for (let i = 0; i < spokes; i++) {
      structure.within(placed({ turned: [0, ((i + 0.5) / spokes) * 2 * Math.PI, 0] }), () =>
        structure.box(wood, [0.042, 0.045, inner], [0, -0.022, inner / 2], {
          shade: structure.chance.between(0.4, 0.62),
          without: "-z+z",
        }),
      );
    }
    const hub = Math.min(0.1, radius * 0.22);
    roundWall(structure, wood, {
      rings: [
        [0.001, -half * 1.6],
        [hub, -half * 1.5],
        [hub, half * 1.5],
        [0.001, half * 1.8],
      ],
      sides: 7,
      shade: 0.5,
    });
  });
}
