import type { BufferGeometry, Vector3 } from "three";
import { linearColour, mixColours, scaleColour } from "../../../core/colour";
import { hash3 } from "../../space/random";
import { treadGround } from "../../terrain/troddenGround";
import { type HousePlot, placeBeside } from "../placement/housePlot";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { groundGrain, groundPatch, type GroundSpot } from "./groundPatch";
import { troddenSnow } from "./troddenEarth";

const stone = linearColour(0xa99f90);
/** Share of the paving's colour that is the land's own rock. */
const ownRock = 0.35;
const stepM = 1.8;
/** Width of the rim, where grass grows over the outermost stones. */
const rimM = 0.35;
/** Distance from a road's middle at which paving ends, beside the shoulder. */
const fromRoadM = 6;

/** A village's square, laid with the stone of its region. In winter, trodden snow covers it. */
export function pavedSquare(
  {
    world,
    world: {
      grid,
      theme: { ground },
    },
    groundAt,
  }: Pick<SectionPlacer, "world" | "groundAt">,
  plot: HousePlot,
  origin: Readonly<Vector3>,
): BufferGeometry {
  const isSnowy = ground.snowLine < 0;
  const colour = isSnowy ? troddenSnow : mixColours(stone, linearColour(ground.rock), ownRock);
  const across = cornersOf(plot.w);
  const rows = cornersOf(plot.d).map((aheadM, i, ahead) =>
    across.map((rightM, k): GroundSpot => {
      const isRim = [0, ahead.length - 1].includes(i) || [0, across.length - 1].includes(k);
      const [x, z] = placeBeside(plot, -rightM, aheadM);
      if (!isRim) treadGround(world, x, z, 2);
      const tone = 0.86 + 0.2 * hash3(Math.round(x), Math.round(z), 29);
      return {
        x,
        y: groundAt(x, z),
        z,
        colour: scaleColour(colour, tone),
        cover: isRim || grid.dRoadAt(x, z) < fromRoadM ? 0 : 1,
      };
    }),
  );
  return groundPatch(rows, origin, isSnowy ? groundGrain.snow : groundGrain.stones);
}

/** Places of corners from one side to the other, with a narrow rim at both. */
function cornersOf(lengthM: number): number[] {
  const innerM = lengthM - 2 * rimM;
  const gaps = Math.max(1, Math.round(innerM / stepM));
  return [-lengthM / 2, ...Array.from({ length: gaps + 1 }, (_, k) => innerM * (k / gaps - 0.5)), lengthM / 2];
}

const behindStallsM = 2.4;

/** Ground on which the stalls of a market stand, up to `aheadM` before them. */
export function marketGround(stalls: Pick<HousePlot, "x" | "z" | "yaw">, aheadM: number): HousePlot {
  const [x, z] = placeBeside(stalls, 0, (aheadM - behindStallsM) / 2);
  return { x, z, yaw: stalls.yaw, w: 17, d: aheadM + behindStallsM };
}
