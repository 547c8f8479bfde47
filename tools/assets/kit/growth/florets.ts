import { clamp, goldenAngle } from "../../../../src/core/numbers";
import type { Chance } from "../chance";
import { addVertex, type Mesh } from "../mesh";
import { plus, type Point, unit } from "../vectors";

export interface Florets {
  /**
   * Number of florets, which must be even: each pair shares its lowest corner, which tells the program that they are no
   * twigs with leaves.
   */
  count: number;
  lengthM: number;
  /** How far the lowest florets stand out. */
  halfM: number;
  /** Height of each floret: more than its share of the length, or one would see through. */
  floretM: number;
}

/** Many small blossoms or grains around the end of a stalk: loose and dark below, smaller and paler towards the tip. */
export function addFlorets(mesh: Mesh, draw: Chance, middle: Point, { count, lengthM, halfM, floretM }: Florets): void {
  const first = draw() * 6;
  for (let i = 0; i < count; i++) {
    const along = (i + 0.5) / count;
    const footM = ((i - (i % 2) + 0.5) / count - 0.5) * lengthM - 0.35 * floretM;
    const turn = first + i * goldenAngle;
    const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
    const narrower = 1 - 0.7 * along ** 1.6;
    const out = halfM * narrower * draw.between(0.75, 1.25);
    const topM = (along - 0.5) * lengthM + floretM * (0.35 + 0.3 * narrower) * draw.between(0.8, 1.2);
    const shade = 0.15 + 0.6 * along + draw.between(-0.1, 0.25);
    const normal = unit([0.7 * cos, 1, 0.7 * sin]);
    const corner = (away: number, y: number, aside: number, lighter: number) =>
      addVertex(
        mesh,
        plus(middle, [cos * away - sin * aside, y, sin * away + cos * aside]),
        normal,
        clamp(shade + lighter, 0, 1),
      );
    mesh.indices.push(
      corner(0, footM, 0, -0.1),
      corner(0.9 * out, topM - 0.45 * floretM, -0.85 * out, 0),
      corner(0.75 * out, topM, 0.85 * out, 0.1),
    );
  }
}
