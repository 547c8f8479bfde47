import { lerp } from "../../../src/core/easing";
import { clamp, goldenAngle } from "../../../src/core/numbers";
import { type Chance, chance } from "../kit/chance";
import { barked } from "../kit/growth/bark";
import { addVertex, emptyMesh, joined, type Mesh, shaded, triangleCount, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import type { Ramp } from "../kit/ramp";
import { cross, minus, plus, type Point, times, unit } from "../kit/vectors";

export interface CypressForm {
  heightM: number;
  radiusM: number;
  leaves: Ramp;
  bark: Ramp;
}

/** Where its twigs begin, and where it is widest, as shares of its height. */
const [foot, widest] = [0.105, 0.34];
/** How far its lowest twigs may hang below `foot` or end above it, as a share of the tree's height. */
const ragged = 0.035;

/**
 * A crown like a flame on a short trunk, all of fine twigs that stand up. It leans a little and has deep folds, so that
 * it looks like another tree when turned.
 */
export function cypress(name: string, { heightM, radiusM, leaves, bark }: CypressForm, isLow: boolean): Part[] {
  const draw = chance(name);
  const radiusAt = (share: number, turn: number) => {
    const away = share < widest ? (widest - share) / widest : (share - widest) / (1 - widest);
    const round = share < widest ? 1 - 0.62 * away ** 2.4 : 1 - away ** 1.9;
    // Its boughs stand close beside each other, like folds.
    return radiusM * round * (0.68 + 0.64 * foldAt(share, turn));
  };
  const place = (share: number, turn: number, out: number): Point => {
    const reach = radiusAt(share, turn) * out;
    const hung = ragged * Math.max(0, 1 - (share - foot) / 0.12) * Math.sin(3 * turn + 2 * Math.sin(2 * turn));
    return [
      Math.cos(turn) * reach + 0.16 * radiusM * Math.sin(4 * share),
      (share + hung) * heightM,
      Math.sin(turn) * reach + 0.12 * radiusM * Math.sin(5 * share + 1),
    ];
  };
  const shares = isLow
    ? [foot, 0.17, 0.33, 0.55, 0.8, 0.96]
    : [foot, 0.14, 0.2, 0.28, 0.4, 0.52, 0.64, 0.76, 0.87, 0.96];
  const sides = isLow ? 6 : 11;
  const round = tube(
    shares.map((share) => [0, share * heightM, 0]),
    shares.map(() => 1),
    sides,
  );
  const body: Mesh = {
    ...round,
    positions: round.positions.map((_, i) => {
      const vertex = Math.floor(i / 3);
      return place(shares[Math.floor(vertex / (sides + 1))], ((vertex % (sides + 1)) / sides) * 2 * Math.PI, 0.82)[
        i % 3
      ];
    }),
  };
  const trunk = tube(
    [
      [0, 0, 0],
      [0, 0.2 * heightM, 0],
    ],
    [0.2 * radiusM, 0.14 * radiusM],
    isLow ? 4 : 7,
  );
  const count = (isLow ? 480 : 1880) - triangleCount(body, trunk);
  const core = shaded(body, ([, y]) => (isLow ? 0.36 : 0.26) + (0.12 * y) / heightM);
  return [
    { material: "rinde", mesh: barked(trunk), paint: { ramp: bark } },
    {
      material: "leaves_sprays",
      mesh: joined(core, twigs(draw, place, count, (isLow ? 0.62 : 0.4) * radiusM, isLow)),
      paint: { ramp: leaves },
    },
  ];
}

const foldAt = (share: number, turn: number): number =>
  noise3(Math.cos(turn) * 1.9, share * 4.2, Math.sin(turn) * 1.9, 7);

/** Boughs end at different lengths, some of them well outside of the body. */
const tuftAt = (share: number, turn: number): number =>
  noise3(Math.cos(turn) * 4.6, share * 19, Math.sin(turn) * 4.6, 13);

/** Twigs that stand up close to the body, and leave its outline ragged. */
function twigs(
  draw: Chance,
  place: (share: number, turn: number, out: number) => Point,
  count: number,
  widthM: number,
  isLow: boolean,
): Mesh {
  const mesh = emptyMesh();
  for (let i = 0; i < count; i++) {
    // Fewer towards the narrow tip.
    const share = lerp(foot, 0.975, 1 - (1 - (i + 0.5) / count) ** 0.62);
    const turn = i * goldenAngle + draw.between(-0.2, 0.2);
    const out = draw.between(0.8, 1) + 0.4 * Math.max(0, tuftAt(share, turn) - 0.5);
    const at = place(share, turn, out);
    const outwards: Point = [Math.cos(turn), 0, Math.sin(turn)];
    const slope = minus(place(Math.min(0.99, share + 0.04), turn, out), at);
    const along = unit(plus(unit(slope), [draw.between(-0.3, 0.3), 0, draw.between(-0.3, 0.3)]));
    const across = unit(plus(cross(along, outwards), times(outwards, draw.between(-0.55, 0.55))));
    const size = widthM * draw.between(0.8, 1.2) * lerp(1, 0.5, share ** 2);
    const fold = foldAt(share, turn);
    // In the simple form, a few large twigs stand for many: with more contrast, they would look like flakes.
    const shade = clamp(
      0.14 + (isLow ? 0.4 : 0.52) * fold + (isLow ? 0.2 : 0.5) * (out - 0.8) + 0.12 * share + draw.between(-0.08, 0.08),
      0,
      1,
    );
    const normal = unit([outwards[0], 0.3, outwards[2]]);
    const corner = (aside: number, up: number, lighter: number) => {
      const tip = plus(at, plus(times(across, aside * size), times(along, up * size)));
      return addVertex(mesh, tip, normal, clamp(shade + lighter, 0, 1));
    };
    mesh.indices.push(corner(0, 1.3, 0.16), corner(-0.4, -0.5, -0.1), corner(0.4, -0.5, -0.1));
  }
  return mesh;
}
