import { lerp } from "../../../src/core/easing";
import { chance } from "../kit/chance";
import { barked } from "../kit/growth/bark";
import { branching } from "../kit/growth/branches";
import { sawnEnd } from "../kit/growth/ends";
import { snowed } from "../kit/growth/cover";
import { boxOf, fitted, joined, type Mesh, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

const sawn: Ramp = [0x6d5238, 0xa9845a, 0xd3b283];

export interface StumpForm {
  heightM: number;
  radiusM: number;
  bark: Ramp;
  /** How far its roots spread out at the ground, as a share of the radius. */
  roots: number;
  snow?: number;
}

export function stump(name: string, { heightM, radiusM, bark, roots, snow }: StumpForm, isLow: boolean): Part[] {
  const phase = chance(name)() * 6;
  const [sides, rings] = isLow ? [9, 2] : [20, 5];
  const shares = isLow ? [0, 0.35, 1] : [0, 0.12, 0.3, 0.6, 1];
  const body = tube(
    shares.map((share): Point => [0, share * heightM, 0]),
    shares.map(() => radiusM),
    sides,
  );
  const rooted: Mesh = {
    ...body,
    positions: body.positions.map((value, i) => {
      if (i % 3 === 1) return value;
      const vertex = i - (i % 3);
      const [x, y, z] = body.positions.slice(vertex, vertex + 3);
      const root = 0.5 + 0.5 * Math.cos(5 * Math.atan2(z, x) + phase);
      return (
        value * (1 + roots * (1 - y / heightM) ** 3 * (0.35 + root ** 2) + 0.12 * (noise3(x * 5, y * 3, z * 5) - 0.5))
      );
    }),
  };
  const parts: Part[] = [
    { material: "rinde", mesh: barked(rooted), paint: { ramp: bark } },
    {
      material: "holz_schnitt",
      mesh: sawnEnd([0, heightM * 0.985, 0], [0, 1, 0], radiusM * 1.02, isLow ? 9 : 16, rings),
      paint: { ramp: sawn },
    },
  ];
  return snow ? snowed(parts, snow, 0.5, 3) : parts;
}

export interface FallenForm {
  /** Width along X, height and depth of all logs together. */
  sizeM: Point;
  radiusM: number;
  bark: Ramp;
  /** Number of logs: one, or several thin boughs across each other. */
  logs: number;
  forks: readonly number[];
  isSawn?: boolean;
  snow?: number;
}

/** Wood that lies about. */
export function fallen(
  name: string,
  { sizeM, radiusM, bark, logs, forks, isSawn = false, snow }: FallenForm,
  isLow: boolean,
): Part[] {
  const draw = chance(name);
  const [lengthM] = sizeM;
  const trunks = Array.from({ length: logs }, (_, i) => {
    const turn = logs === 1 ? 0.04 : lerp(-0.9, 0.9, i / (logs - 1)) + draw.between(-0.2, 0.2);
    const to: Point = [Math.cos(turn), 0.015, Math.sin(turn)];
    const from: Point = [-0.48 * lengthM * to[0], radiusM * (0.95 + 0.6 * i), -0.48 * lengthM * to[2]];
    return {
      from,
      to,
      wood: branching(
        `${name} ${i}`,
        { from, to, lengthM: 0.93 * lengthM, radiusM },
        {
          forks,
          lengths: [0.3, 0.5],
          spread: 1.1,
          crooked: logs === 1 ? 0.12 : 0.3,
          lift: 0.25,
          free: 0.25,
          taper: 1,
          sides: logs === 1 ? 9 : 5,
          isLying: true,
        },
        isLow,
      ),
    };
  });
  const ends = trunks.map(({ from, to }) =>
    sawnEnd(from, [-to[0], 0, -to[2]], radiusM * 1.32, isLow ? 6 : 9, isSawn && !isLow ? 4 : 1),
  );
  const wood = barked(...trunks.flatMap((trunk) => trunk.wood));
  const box = boxOf([wood]);
  const target = {
    min: [-sizeM[0] / 2, 0, -sizeM[2] / 2] as Point,
    max: [sizeM[0] / 2, sizeM[1], sizeM[2] / 2] as Point,
  };
  const fit = (mesh: Mesh) =>
    fitted(mesh, { min: [box.min[0], Math.min(0, box.min[1]), box.min[2]], max: box.max }, target);
  const parts: Part[] = [
    { material: "holz_tot", mesh: fit(wood), paint: { ramp: bark } },
    { material: "holz_schnitt", mesh: fit(joined(...ends)), paint: { ramp: sawn } },
  ];
  return snow ? snowed(parts, snow, 0.45, 1.2) : parts;
}
