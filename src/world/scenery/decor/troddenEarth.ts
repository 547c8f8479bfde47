import type { BufferGeometry, Vector3 } from "three";
import { linearColour, type LinearColour, mixColours } from "../../../core/colour";
import type { Place, ThemePreset } from "../../records";
import { treadGround } from "../../terrain/troddenGround";
import { hash3 } from "../../space/random";
import { type HousePlot, placeBeside } from "../placement/housePlot";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { alongPath } from "../villages/lanes";
import { groundGrain, groundPatch, type GroundSpot } from "./groundPatch";

const stepM = 1.2;
const footStepM = 4;
const earth = linearColour(0x807262);
const gravel = linearColour(0xbfae90);
export const troddenSnow = linearColour(0xb4bac2);

interface Tread {
  colour: LinearColour;
  /** Share of the colour that is the land's own dry ground. */
  land: number;
  /** Places from one edge to the other, in half widths, and how much of the ground is bare there. */
  across: readonly (readonly [side: number, cover: number])[];
  /** Least share of that bareness, where stones and grass show most. */
  least: number;
}

const worn: Tread = {
  colour: earth,
  land: 0.15,
  across: [
    [-1, 0],
    [-0.5, 0.9],
    [0.5, 0.9],
    [1, 0],
  ],
  least: 0.55,
};
/** Gravel, which the people of a house keep free of grass: it shows from the road. */
const kept: Tread = {
  colour: gravel,
  land: 0.15,
  across: [
    [-1, 0],
    [-0.65, 1],
    [0.65, 1],
    [1, 0],
  ],
  least: 0.85,
};

/** Ground on which hundreds of people stand for hours. */
const crowded: Tread = {
  colour: earth,
  land: 0.2,
  across: [
    [-1, 0],
    [-0.6, 0.95],
    [0.5, 0.95],
    [1, 0],
  ],
  least: 0.7,
};

/** Rain off the roof keeps a strip along the walls bare, from behind them outwards. */
const belowEaves: Tread = {
  colour: gravel,
  land: 0.3,
  across: [
    [-1, 1],
    [0.45, 1],
    [1, 0],
  ],
  least: 0.9,
};
/** Distance from a wall to the middle of the bare strip below the eaves, and half of the strip's width. */
const [eavesM, eavesHalfM] = [0.3, 0.9];

function treadColour({ ground }: ThemePreset, { colour, land }: Tread): LinearColour {
  // In a desert, all earth is the land's own.
  const ownShare = colour === earth ? Math.max(land, 0.8 * ground.soilPhoto) : land;
  return ground.snowLine < 0 ? troddenSnow : mixColours(colour, linearColour(ground.dry), ownShare);
}

/**
 * Ground that many feet have worn bare: a strip with soft edges that lies on the land. Short and wide, it is a yard.
 */
export function troddenEarth(
  { world, groundAt }: SectionPlacer,
  path: readonly Place[],
  halfWidthM: number,
  origin: Readonly<Vector3>,
  everyM = stepM,
  tread = worn,
): BufferGeometry {
  const stations = alongPath(path, everyM);
  for (const [x, z] of stations) treadGround(world, x, z);
  const colour = treadColour(world.theme, tread);
  const rows = stations.map(([x, z], i) => {
    const [[beforeX, beforeZ], [nextX, nextZ]] = [
      stations[Math.max(0, i - 1)],
      stations[Math.min(stations.length - 1, i + 1)],
    ];
    const lengthM = Math.hypot(nextX - beforeX, nextZ - beforeZ) || 1;
    const isEnd = i === 0 || i === stations.length - 1;
    return tread.across.map(([side, cover], k): GroundSpot => {
      const reachM = side * halfWidthM * (0.8 + 0.4 * hash3(Math.round(4 * x), Math.round(4 * z), k));
      const [atX, atZ] = [x - ((nextZ - beforeZ) / lengthM) * reachM, z + ((nextX - beforeX) / lengthM) * reachM];
      // Here bare and dry, there stones and grass still show.
      const bare = hash3(Math.round(atX), Math.round(atZ), 17);
      const tone = 0.78 + 0.3 * bare;
      return {
        x: atX,
        y: groundAt(atX, atZ),
        z: atZ,
        colour: [colour[0] * tone, colour[1] * tone, colour[2] * tone],
        cover: isEnd ? 0 : cover * (tread.least + (1 - tread.least) * bare),
      };
    });
  });
  return groundPatch(rows, origin, world.theme.ground.snowLine < 0 ? groundGrain.snow : groundGrain.earth);
}

/** The ground behind the barriers of a race. */
export function crowdGround(
  placer: SectionPlacer,
  path: readonly Place[],
  halfWidthM: number,
  origin: Readonly<Vector3>,
  everyM: number,
): BufferGeometry {
  return troddenEarth(placer, path, halfWidthM, origin, everyM, crowded);
}

/** A way to somebody's door. */
export function gravelWay(
  placer: SectionPlacer,
  path: readonly Place[],
  halfWidthM: number,
  origin: Readonly<Vector3>,
): BufferGeometry {
  return troddenEarth(placer, path, halfWidthM, origin, stepM, kept);
}

/**
 * The ground at the foot of a house, which would otherwise stand in the grass like a box on a carpet. It begins behind
 * the house.
 */
export function houseFoot(placer: SectionPlacer, plot: HousePlot, origin: Readonly<Vector3>): BufferGeometry {
  const [x, z] = [plot.w / 2 + eavesM, plot.d / 2 + eavesM];
  const round = [
    [0, -z],
    [-x, -z],
    [-x, z],
    [x, z],
    [x, -z],
    [0, -z],
  ].map(([alongM, aheadM]) => placeBeside(plot, alongM, aheadM));
  return troddenEarth(placer, round, eavesHalfM, origin, footStepM, belowEaves);
}
