import { lerp } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { type Chance, chance } from "../kit/chance";
import type { Detail } from "../kit/growth/detail";
import { type Clump, inside, type Outline } from "../kit/growth/leaves";
import { snow as snowRamp } from "../kit/growth/cover";
import { addSnowCushion, snowCushionMaterial } from "../kit/growth/snowCushion";
import { leafSprays } from "../kit/growth/sprays";
import { emptyMesh, joined, type Mesh, pointOf, shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import type { Ramp } from "../kit/ramp";
import { minus, plus, type Point, times } from "../kit/vectors";

export interface FlatCrownForm {
  heightM: number;
  /** Height of the lowest cushion of needles, and how many there are. */
  footM: number;
  cushions: number;
  cushionM: number;
  /** How far out the cushions stand, and their height against their radius. */
  spreadM: number;
  flat: number;
  trunkM: number;
  lean: number;
  crooked: number;
  /** For a crown like one round umbrella: how far its rim hangs below its middle. */
  domeM?: number;
  needles: Ramp;
  /** Colours of the bark, from the foot up. */
  bark: Ramp;
  /** Number of cushions of snow on each cushion of needles. */
  snow?: number;
}

const details: Record<Detail, { sprays: number; sides: number; rings: number }> = {
  full: { sprays: 2300, sides: 8, rings: 8 },
  plain: { sprays: 1500, sides: 6, rings: 5 },
  low: { sprays: 400, sides: 3, rings: 3 },
};
/**
 * How many sprays lie behind each other, as one looks through a cushion, and the area of needles that one sees of a
 * spray, as a share of its width squared.
 */
const [layers, leafShare] = [2.4, 0.13];

/** Cushions of needles at the ends of crooked boughs: pines and acacias. */
export function flatCrown(name: string, form: FlatCrownForm, detail: Detail): Part[] {
  const { heightM, footM, cushionM, spreadM, flat, trunkM, lean, crooked, domeM } = form;
  const { sprays, sides, rings } = details[detail];
  const draw = chance(name);
  const phase = draw() * 6;
  const trunkAt = (share: number): Point => [
    lean * share ** 1.4 + crooked * Math.sin(share * 7 + phase) * share,
    share * (heightM - flat * cushionM),
    crooked * Math.sin(share * 5 + phase + 2) * share,
  ];
  const ends = Array.from({ length: form.cushions }, (_, i): Clump => {
    const up = form.cushions === 1 ? 1 : i / (form.cushions - 1);
    const radiusM = cushionM * lerp(0.8, 1, up) * draw.between(0.85, 1.15);
    const turn = phase + i * 2.4;
    if (domeM !== undefined) {
      const out = Math.sqrt(1 - up);
      const [x, , z] = trunkAt(1);
      const y = heightM - flat * cushionM - domeM * out ** 2.4;
      return {
        at: [x + Math.cos(turn) * out * spreadM, y, z + Math.sin(turn) * out * spreadM],
        radius: [radiusM, radiusM * flat, radiusM],
      };
    }
    const [x, y, z] = trunkAt(lerp(footM / heightM, 1, up));
    const out = spreadM * (up === 1 ? 0.1 : lerp(1, 0.55, up) * draw.between(0.8, 1.15));
    return {
      at: [x + Math.cos(turn) * out, y + (up === 1 ? 0 : 0.12 * out), z + Math.sin(turn) * out],
      radius: [radiusM, radiusM * flat, radiusM],
    };
  });
  const limbs = ends
    .slice(0, -1)
    .filter((_, i) => detail !== "low" || i % 2 === 0)
    .map(({ at: [x, y, z] }) => {
      const share =
        domeM === undefined
          ? Math.max(0.3, (y - 0.5 * Math.hypot(x, z)) / heightM)
          : lerp(footM / heightM, 0.8, draw());
      const from = trunkAt(share);
      if (detail === "low") return tube([from, [x, y, z]], [0.3 * trunkM, 0.1 * trunkM], Math.max(3, sides - 3));
      const middle: Point = [lerp(from[0], x, 0.5), lerp(from[1], y, 0.35), lerp(from[2], z, 0.5)];
      return tube([from, middle, [x, y, z]], [0.45 * trunkM, 0.3 * trunkM, 0.12 * trunkM], Math.max(3, sides - 3));
    });
  const shares = Array.from({ length: rings + 1 }, (_, i) => (i / rings) ** 1.3);
  const wood = shaded(
    joined(
      tube(
        shares.map(trunkAt),
        shares.map((share) => trunkM * (share === 0 ? 1.5 : lerp(1, 0.35, share))),
        sides,
      ),
      ...limbs,
    ),
    ([x, y, z]) => (0.6 * y) / heightM + 0.6 * noise3(x * 9, y * 3, z * 9) - 0.1,
  );

  const clumps = ends.flatMap((end, i) => cushion(end, detail === "full" ? 5 : 3, phase + i));
  const outline: Outline = {
    middle: [lean * 0.7, (footM + heightM) / 2 - 0.3 * cushionM, 0],
    reach: [spreadM + cushionM, (heightM - footM) / 2 + cushionM * 0.5, spreadM + cushionM],
  };
  const needlesM2 = layers * Math.PI * ends.reduce((sum, { radius: [x, y] }) => sum + (x * (x + y)) / 2, 0);
  const foliage = leafSprays(draw, clumps, outline, {
    count: sprays,
    widthM: Math.sqrt(needlesM2 / sprays / leafShare),
    hang: -0.5,
  });
  return [
    { material: "rinde", mesh: wood, paint: { ramp: form.bark } },
    {
      material: "leaves_sprays",
      mesh: detail === "low" ? within(foliage, ends) : foliage,
      paint: { ramp: form.needles },
    },
    ...(form.snow
      ? [{ material: snowCushionMaterial, mesh: snowOn(draw, ends, form.snow), paint: { ramp: snowRamp } }]
      : []),
  ];
}

/**
 * Keeps the large sprays of the simple form in their cushions: otherwise they would hang below the crown, and shreds of
 * them would stand in the sky while the form changes.
 */
function within(foliage: Mesh, ends: readonly Clump[]): Mesh {
  const positions = [...foliage.positions];
  for (let i = 0; i < foliage.indices.length; i += 3) {
    const corners = foliage.indices.slice(i, i + 3);
    const middle = times(corners.map((corner) => pointOf(foliage.positions, corner)).reduce(plus), 1 / 3);
    const { at, radius } = ends.reduce((best, end) => (inside(middle, end) < inside(middle, best) ? end : best));
    for (const corner of corners) {
      const [x, y, z] = minus(pointOf(foliage.positions, corner), at);
      const inwards = Math.min(1, radius[0] / Math.hypot(x, z));
      positions.splice(
        3 * corner,
        3,
        at[0] + x * inwards,
        at[1] + clamp(y, -0.85 * radius[1], radius[1]),
        at[2] + z * inwards,
      );
    }
  }
  return { ...foliage, positions };
}

function snowOn(draw: Chance, ends: readonly Clump[], each: number): Mesh {
  const snow = emptyMesh();
  for (const {
    at: [x, y, z],
    radius: [radiusM, halfM],
  } of ends) {
    for (let i = 0; i < each; i++) {
      const [turn, out] = [i * 2.4, Math.sqrt((i + 0.5) / each)];
      addSnowCushion(snow, draw, {
        at: [
          x + Math.cos(turn) * out * radiusM,
          y + halfM * (1.15 - 0.7 * out * out),
          z + Math.sin(turn) * out * radiusM,
        ],
        heading: turn,
        steep: 0.15 + 0.75 * out,
        sizeM: (1.9 * radiusM) / Math.sqrt(each),
        shade: draw.between(0.7, 0.9),
      });
    }
  }
  return snow;
}

/** Smaller clumps around a middle one. */
function cushion({ at, radius }: Clump, count: number, turn: number): Clump[] {
  return Array.from({ length: count }, (_, i) => {
    const [angle, out] = [turn + (i / (count - 1)) * 2 * Math.PI, i === 0 ? 0 : 0.5 * radius[0]];
    return {
      at: [
        at[0] + Math.cos(angle) * out,
        at[1] + (i === 0 ? 0.15 * radius[1] : -0.1 * radius[1]),
        at[2] + Math.sin(angle) * out,
      ],
      radius: times(radius, i === 0 ? 0.72 : 0.56),
    };
  });
}
