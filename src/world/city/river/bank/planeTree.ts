import { seededRandom } from "../../../../core/random";
import type { Point } from "../../../mesh/polygons";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";

const bark = [0x9A917C, 0x928A76] as const;
/** From the shade below to the sunny top. */
const greens = [0x4C7434, 0x557F3A, 0x5E8A40, 0x689648, 0x72A050] as const;
const goldenAngle = Math.PI * (3 - Math.sqrt(5));

/** Middle and half size of a part of the crown, and how many tufts of leaves cover it. */
interface Crown { at: Point; radiusM: number; halfM: number; tufts: number }

const crowns: readonly Crown[] = [
  { at: [0, 7.6, 0], radiusM: 3.7, halfM: 2.5, tufts: 90 },
  { at: [1.8, 7.5, 1], radiusM: 2.3, halfM: 1.7, tufts: 30 },
  { at: [-1.6, 8, -1.3], radiusM: 2.2, halfM: 1.8, tufts: 30 },
];

/** A trunk of 5 m below a wide crown. */
export function planeTreeGeometry(isDetailed: boolean): FacetMeshBuilder {
  const tree = new FacetMeshBuilder();
  tree.ring(0, 0, -0.2, isDetailed ? 4.6 : 5.6, 0.26, 0.2, isDetailed ? 7 : 5, bark[0], { ohneUnten: true });
  const core = isDetailed ? 0.88 : 1;
  const sides = isDetailed ? 7 : 6;
  const ring = (y0: number, y1: number, r0: number, r1: number, green: number, rot: number) =>
    tree.ring(0, 0, y0, y1, core * r0, core * r1, sides, greens[green], { rot, top: greens[4] });
  ring(5.1, 6.5, 2, 3.8, 1, 0.2);
  ring(6.5, 8.6, 3.8, 3.6, 2, 0.2);
  ring(8.6, 10.3, 3.6, 1.5, 3, 0.2);
  if (!isDetailed) return tree;
  for (const end of [[1.4, 6.6, 0.5], [-1.2, 6.8, -0.6], [0.2, 7, 1.3]] as const) tree.balken([0, 4.2, 0], end, 0.12, 0.12, bark[1], { ohneEnden: true });
  const random = seededRandom(31);
  for (const crown of crowns) addTufts(tree, crown, random);
  return tree;
}

/** Leaves as small bent faces that look outwards, evenly spread over the crown. */
function addTufts(tree: FacetMeshBuilder, { at, radiusM, halfM, tufts }: Crown, random: () => number): void {
  for (let k = 0; k < tufts; k++) {
    const up = 1 - 1.7 * (k + 0.5) / tufts;
    const level = Math.sqrt(1 - up * up);
    const turn = k * goldenAngle + 0.5 * random();
    const reach = 0.93 + 0.13 * random();
    const [x, y, z] = [at[0] + Math.cos(turn) * level * radiusM * reach, at[1] + up * halfM * reach, at[2] + Math.sin(turn) * level * radiusM * reach];
    // Along the level, and up the crown, each leaning as chance has it.
    const aside: Point = [-Math.sin(turn), 0.5 * (random() - 0.5), Math.cos(turn)];
    const above: Point = [-Math.cos(turn) * up, level + 0.3, -Math.sin(turn) * up];
    const corner = (a: number, b: number): Point => {
      const [alongM, upM] = [a * (0.5 + 0.6 * random()), b * (0.4 + 0.6 * random())];
      return [x + aside[0] * alongM + above[0] * upM, y + aside[1] * alongM + above[1] * upM, z + aside[2] * alongM + above[2] * upM];
    };
    const shade = Math.min(4, Math.max(0, Math.floor(2 + 1.8 * up + 1.6 * (random() - 0.5))));
    tree.flaecheAussen([corner(-1, 0), corner(0, -1), corner(1, 0), corner(0, 1)], null, greens[shade], [at[0], at[1] - halfM, at[2]]);
  }
}
