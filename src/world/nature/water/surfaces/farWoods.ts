import { BufferAttribute, BufferGeometry, Color } from "three";
import { lerp, smoothStep } from "../../../../core/easing";
import type { Steps } from "../../../../core/steps";
import { isBankWooded } from "../../../landscape/scatterLand";
import type { LayoutLake, WorldLayout } from "../../../records";
import { hash3 } from "../../../space/random";
import { valueNoise } from "../../../space/valueNoise";
import { woodsAt } from "../../../terrain/woods";

/** Radius in metres above which a lake gets far woods: its other shore lies beyond the land that is built. */
const widestM = 420;
/** Height of the trees' feet, in metres from the water's surface. */
export const farWoodsFootM = -1;
interface Growth {
  widthM: readonly [number, number];
  heightM: readonly [number, number];
}
/** Rows of trees behind each other: low ones by the water, then the wood behind them. */
const rows: readonly (Growth & { behindM: number })[] = [
  { behindM: 2, widthM: [6, 12], heightM: [5, 13] },
  { behindM: 40, widthM: [9, 16], heightM: [12, 22] },
  { behindM: 95, widthM: [12, 20], heightM: [17, 27] },
];
/** What grows by the water where no trees stand. */
const bushes: Growth & { share: number } = { share: 0.7, widthM: [6, 12], heightM: [1.8, 4.5] };
/**
 * Added to the share of land that counts as wooded: from afar, groups of trees before and behind each other look like a
 * wood.
 */
const groves = 0.2;
/** Metres from one group of trees in the open to the next. */
const groupM = 85;
type Outline = readonly (readonly [side: number, up: number])[];
/**
 * Outline of a leafy tree, with boughs that stand out of the crown: from the ground on one side over the top to the
 * other, as shares of width and height.
 */
const crown: Outline = [
  [-0.5, 0],
  [-0.62, 0.2],
  [-0.56, 0.52],
  [-0.42, 0.66],
  [-0.3, 0.92],
  [-0.1, 0.88],
  [0.08, 1.02],
  [0.27, 0.76],
  [0.43, 0.8],
  [0.57, 0.46],
  [0.62, 0.18],
  [0.5, 0],
];
const cone: Outline = [
  [-0.36, 0],
  [-0.22, 0.4],
  [-0.11, 0.72],
  [0, 1.04],
  [0.12, 0.66],
  [0.23, 0.38],
  [0.36, 0],
];
/**
 * Values of the `aEdge` attribute, which `seaHaze` turns into haze: mist lies between the trees, thickest at their
 * feet.
 */
const haze = { foot: 0.92, top: 0.84 };

/** Metres of shore between two places where the growth is looked up. */
const stationM = 30;

type Land = Pick<WorldLayout, "def" | "theme" | "field" | "scenery">;

export const hasFarWoods = ({ theme: { id } }: Pick<WorldLayout, "theme">, { r, sea }: LayoutLake): boolean =>
  id === "lake" && !sea && r > widestM;

/**
 * Builds what one sees of the trees around a wide lake from its other side: their outlines. Positions count from the
 * middle of the lake, `lake` is its number among the field's.
 */
export function* farWoodsSteps(world: Land, site: LayoutLake, lake: number): Steps<BufferGeometry> {
  const {
    def: { seed },
    theme,
  } = world;
  const stations = Math.round((2 * Math.PI * site.r) / stationM);
  const angleOf = (station: number) => (station / stations) * 2 * Math.PI;
  const shoresM: number[] = [];
  for (let k = 0; k < stations; k++) {
    shoresM.push(shoreAt(world, site, lake, angleOf(k)));
    yield;
  }
  const tints = { pine: theme.pine.map((hex) => new Color(hex)), leaves: theme.leaves.map((hex) => new Color(hex)) };
  const trees: Tree[] = [];
  for (const [row, { behindM }] of rows.entries()) {
    const places: ReturnType<typeof growthAt>[] = [];
    for (const [k, shoreM] of shoresM.entries()) {
      places.push(growthAt(world, site, angleOf(k), shoreM + behindM));
      yield;
    }
    for (let angle = 0, tree = 0; angle < 2 * Math.PI; tree++) {
      const draw = (n: number) => hash3(tree, row, seed + 701 + 50 * lake + n);
      const station = (angle / (2 * Math.PI)) * stations;
      const before = Math.floor(station);
      const [here, next] = [places[before], places[(before + 1) % stations]];
      // The further back a row, the denser it is: open shores have woods behind them.
      const thick = lerp(here.thick, next.thick, station - before) ** (1 / (row + 1));
      const isTree = draw(2) < thick;
      const growth = isTree ? rows[row] : bushes;
      const wideM = lerp(...growth.widthM, draw(0));
      const awayM = lerp(shoresM[before], shoresM[(before + 1) % stations], station - before) + behindM + 12 * draw(1);
      if (isTree || (row === 0 && draw(2) < thick + bushes.share)) {
        const isPine = isTree && draw(3) < here.pine;
        const colours = isPine ? tints.pine : tints.leaves;
        // Towards the edge of a wood, trees are lower.
        const tallM = lerp(...growth.heightM, draw(4)) * (isTree ? lerp(0.6, isPine ? 1.15 : 1, thick) : 1);
        trees.push({
          angle,
          awayM,
          wideM,
          tallM,
          isPine,
          tint: colours[Math.floor(draw(5) * colours.length)],
          light: lerp(0.7, 1, draw(6)),
          draw,
        });
      }
      angle += (0.62 * wideM) / awayM;
    }
    yield;
  }
  return yield* outlines(trees);
}

function shoreAt({ field }: Land, { x, z, r }: LayoutLake, lake: number, angle: number): number {
  const [outX, outZ] = [Math.cos(angle), Math.sin(angle)];
  let shoreM = r;
  // The shore's radius varies from place to place, so it is approached in a few steps.
  for (let i = 0; i < 4; i++) shoreM = field.lakeRadius(lake, x + shoreM * outX, z + shoreM * outZ);
  return shoreM;
}

/** How thick trees stand, 0 to 1, and how many of them are pines. */
function growthAt(
  { def: { seed }, scenery }: Land,
  { x, z }: LayoutLake,
  angle: number,
  awayM: number,
): { thick: number; pine: number } {
  const [atX, atZ] = [x + awayM * Math.cos(angle), z + awayM * Math.sin(angle)];
  const rules = scenery.rulesAt(atX, atZ, Math.floor(atX), Math.floor(atZ));
  const isWooded = isBankWooded(atX, atZ, seed) || woodsAt(rules, atX, atZ, seed) > 1 - rules.forestCover - groves;
  return {
    thick: isWooded ? 1 : smoothStep(-0.55, 0.15, valueNoise(atX / groupM, atZ / groupM, seed + 700)),
    pine: rules.pine,
  };
}

interface Tree {
  angle: number;
  awayM: number;
  wideM: number;
  tallM: number;
  isPine: boolean;
  tint: Color;
  light: number;
  draw: (n: number) => number;
}

function* outlines(trees: readonly Tree[]): Steps<BufferGeometry> {
  const corners = trees.reduce((sum, { isPine }) => sum + 1 + (isPine ? cone : crown).length, 0);
  const [position, normal, color] = Array.from({ length: 3 }, () => new Float32Array(3 * corners));
  const [aEdge, aInner] = [new Float32Array(corners), new Float32Array(corners)];
  const index: number[] = [];
  let at = 0;
  for (const { angle, awayM, wideM, tallM, isPine, tint, light, draw } of trees) {
    const [outX, outZ] = [Math.cos(angle), Math.sin(angle)];
    const add = (side: number, up: number, share: number) => {
      // Metres along the shore, in the direction in which angles grow.
      const alongM = side * wideM;
      position.set(
        [awayM * outX - outZ * alongM, lerp(farWoodsFootM, tallM, up), awayM * outZ + outX * alongM],
        3 * at,
      );
      normal.set([-outX - 1.2 * side * outZ, 0.35 + 0.5 * up, -outZ + 1.2 * side * outX], 3 * at);
      color.set([share * tint.r, share * tint.g, share * tint.b], 3 * at);
      aEdge[at++] = up > 0 ? haze.top : haze.foot;
    };
    const foot = at;
    aInner[at] = 1;
    add(0, 0, 0.3 * light);
    for (const [k, [side, even]] of (isPine ? cone : crown).entries()) {
      const up = even * lerp(isPine ? 0.9 : 0.78, 1.08, draw(10 + k));
      add(side, up, light * (up > 0 ? lerp(0.5, 1, up) * lerp(0.7, 1.1, draw(30 + k)) : 0.3));
      if (k > 0) index.push(foot, at - 1, at - 2);
    }
    yield;
  }
  const woods = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(position, 3))
    .setAttribute("normal", new BufferAttribute(normal, 3))
    .setAttribute("color", new BufferAttribute(color, 3))
    .setAttribute("aEdge", new BufferAttribute(aEdge, 1))
    .setAttribute("aInner", new BufferAttribute(aInner, 1))
    .setIndex(index);
  woods.computeBoundingSphere();
  return woods;
}
