import { BufferAttribute, BufferGeometry, Color } from "three";
import { lerp } from "../../../../core/easing";
import type { Steps } from "../../../../core/steps";
import { isBankWooded } from "../../../landscape/scatterLand";
import type { LayoutLake, WorldLayout } from "../../../records";
import { hash3 } from "../../../space/random";
import { woodsAt } from "../../../terrain/woods";

/** Wide lakes reach beyond the built land. */
const widestM = 420;
/** Below the water, where the trees begin. */
export const farWoodsFootM = -1;
/** Low trees and bushes by the water, and the wood behind them. */
const rows = [
  { behindM: 2, lowM: 4, highM: 13 },
  { behindM: 40, lowM: 13, highM: 25 },
] as const;
const widthM = [7, 15] as const;
/** From afar, groups of trees before and behind each other are a wood as well. */
const groves = 0.2;
const strays = 0.2;
/** Half of a crown from its side to its top, as shares of its width and height. */
const crown = [[0.62, 0.22], [0.55, 0.55], [0.34, 0.84], [0.12, 1]] as const;
const cone = [[0.36, 0.08], [0.02, 1]] as const;
const both = (half: typeof crown | typeof cone): readonly (readonly [side: number, up: number])[] => [...half.map(([side, up]) => [-side, up] as const), ...half.toReversed()];
const [crownOutline, coneOutline] = [both(crown), both(cone)];
/** As `seaHaze` counts it: mist lies between the feet of the trees. */
const footHaze = 0.86;

/** Metres of shore that are looked at together. */
const stationM = 30;

type Land = Pick<WorldLayout, "def" | "theme" | "field" | "scenery">;

export const hasFarWoods = ({ theme: { id } }: Pick<WorldLayout, "theme">, { r, sea }: LayoutLake): boolean => id === "lake" && !sea && r > widestM;

/** What one sees of the trees around a wide lake from its other side: their outline. Counted from the middle of the water. `lake` is its number among the field's. */
export function* farWoodsSteps(world: Land, site: LayoutLake, lake: number): Steps<BufferGeometry> {
  const { def: { seed }, theme } = world;
  const stations = Math.round(2 * Math.PI * site.r / stationM);
  const angleOf = (station: number) => station / stations * 2 * Math.PI;
  const shoresM: number[] = [];
  for (let k = 0; k < stations; k++) {
    shoresM.push(shoreAt(world, site, lake, angleOf(k)));
    yield;
  }
  const tints = { pine: theme.pine.map((hex) => new Color(hex)), leaves: theme.leaves.map((hex) => new Color(hex)) };
  const trees: Tree[] = [];
  for (const [row, { behindM, lowM, highM }] of rows.entries()) {
    const places: ReturnType<typeof woodedAt>[] = [];
    for (const [k, shoreM] of shoresM.entries()) {
      places.push(woodedAt(world, site, angleOf(k), shoreM + behindM));
      yield;
    }
    for (let angle = 0, tree = 0; angle < 2 * Math.PI; tree++) {
      const draw = (n: number) => hash3(tree, row, seed + 701 + 20 * lake + n);
      const wideM = lerp(...widthM, draw(0));
      const station = angle / (2 * Math.PI) * stations;
      const before = Math.floor(station);
      const { isWooded, pine } = places[before];
      const awayM = lerp(shoresM[before], shoresM[(before + 1) % stations], station - before) + behindM + 12 * draw(1);
      if (isWooded || draw(2) < strays) {
        const isPine = draw(3) < pine;
        const colours = isPine ? tints.pine : tints.leaves;
        trees.push({ angle, awayM, wideM, tallM: lerp(lowM, highM, draw(4)) * (isPine ? 1.15 : 1), isPine, tint: colours[Math.floor(draw(5) * colours.length)], light: lerp(0.7, 1, draw(6)), draw });
      }
      angle += 0.62 * wideM / awayM;
    }
    yield;
  }
  return outlines(trees);
}

function shoreAt({ field }: Land, { x, z, r }: LayoutLake, lake: number, angle: number): number {
  const [outX, outZ] = [Math.cos(angle), Math.sin(angle)];
  let shoreM = r;
  // Each place of the shore is ragged in its own way.
  for (let i = 0; i < 4; i++) shoreM = field.lakeRadius(lake, x + shoreM * outX, z + shoreM * outZ);
  return shoreM;
}

function woodedAt({ def: { seed }, scenery }: Land, { x, z }: LayoutLake, angle: number, awayM: number): { isWooded: boolean; pine: number } {
  const [atX, atZ] = [x + awayM * Math.cos(angle), z + awayM * Math.sin(angle)];
  const rules = scenery.rulesAt(atX, atZ, Math.floor(atX), Math.floor(atZ));
  return { isWooded: isBankWooded(atX, atZ, seed) || woodsAt(rules, atX, atZ, seed) > 1 - rules.forestCover - groves, pine: rules.pine };
}

interface Tree { angle: number; awayM: number; wideM: number; tallM: number; isPine: boolean; tint: Color; light: number; draw: (n: number) => number }

function outlines(trees: readonly Tree[]): BufferGeometry {
  const corners = trees.reduce((sum, { isPine }) => sum + 2 * (isPine ? coneOutline : crownOutline).length, 0);
  const [position, normal, color] = Array.from({ length: 3 }, () => new Float32Array(3 * corners));
  const aEdge = new Float32Array(corners);
  const index: number[] = [];
  let at = 0;
  for (const { angle, awayM, wideM, tallM, isPine, tint, light, draw } of trees) {
    const [outX, outZ] = [Math.cos(angle), Math.sin(angle)];
    const outline = isPine ? coneOutline : crownOutline;
    for (let k = 0; k < outline.length; k++) {
      const [side, even] = outline[k];
      const up = even * lerp(isPine ? 1 : 0.78, 1.08, draw(10 + k));
      // Along the shore, the way in which angles grow.
      const alongM = side * wideM;
      for (let isTop = 0; isTop < 2; isTop++, at++) {
        position[3 * at] = awayM * outX - outZ * alongM;
        position[3 * at + 1] = isTop ? up * tallM : farWoodsFootM;
        position[3 * at + 2] = awayM * outZ + outX * alongM;
        normal[3 * at] = -outX - 1.2 * side * outZ;
        normal[3 * at + 1] = 0.35 + 0.5 * up;
        normal[3 * at + 2] = -outZ + 1.2 * side * outX;
        const share = light * (isTop ? lerp(0.6, 1, up) : 0.3);
        color[3 * at] = share * tint.r;
        color[3 * at + 1] = share * tint.g;
        color[3 * at + 2] = share * tint.b;
        aEdge[at] = isTop ? 0 : footHaze;
      }
      if (k > 0) index.push(at - 4, at - 2, at - 3, at - 3, at - 2, at - 1);
    }
  }
  const woods = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(position, 3))
    .setAttribute("normal", new BufferAttribute(normal, 3))
    .setAttribute("color", new BufferAttribute(color, 3))
    .setAttribute("aEdge", new BufferAttribute(aEdge, 1))
    .setIndex(index);
  woods.computeBoundingSphere();
  return woods;
}
