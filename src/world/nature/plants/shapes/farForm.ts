import { type BufferGeometry, Vector3 } from "three";
import { surfaceKinds } from "../../../files/models/surfaceKinds";
import { plantGeometry } from "./plantParts";

const trunkSides = 3;
/**
 * Share of its height that a far tree reaches into the ground. Ground is coarse in the distance, and on slopes the tree
 * would otherwise hang in the air.
 */
export const sunkShare = 0.08;

export const middleOf = (places: readonly Vector3[]): Vector3 =>
  places.reduce((sum, at) => sum.add(at), new Vector3()).divideScalar(places.length);

export const meanColour = (all: readonly { color: readonly number[] }[]): number[] =>
  [0, 1, 2].map((channel) => all.reduce((sum, { color }) => sum + color[channel], 0) / all.length);

export interface Corner {
  at: Vector3;
  normal: Vector3;
  color: readonly number[];
  leaf: number;
}

/** The few triangles of a tree in the distance. */
export class Form {
  readonly #corners: Corner[] = [];

  constructor(readonly windBase: number) {}

  add(...triangle: [Corner, Corner, Corner]): void {
    this.#corners.push(...triangle);
  }

  geometry(): BufferGeometry {
    const all = this.#corners;
    return plantGeometry(
      Float32Array.from(all.flatMap(({ at }) => at.toArray())),
      Float32Array.from(all.flatMap(({ normal }) => normal.toArray())),
      Float32Array.from(all.flatMap(({ color }) => color)),
      Float32Array.from(all, ({ at }) => Math.max(0, at.y - this.windBase)),
      Float32Array.from(all, ({ leaf }) => leaf),
    );
  }
}

/** Mean colour of all bark. */
export function barkOf({ attributes: { color, aSurf } }: BufferGeometry): readonly number[] {
  const sum = [0, 0, 0];
  let count = 0;
  for (let i = 0; i < color.count; i++) {
    if (aSurf.getX(i) !== surfaceKinds.rinde) continue;
    count++;
    sum.forEach((_, channel) => {
      sum[channel] += color.getComponent(i, channel);
    });
  }
  return sum.map((value) => value / Math.max(1, count));
}

/**
 * Factor on the colour of a trunk, which stands in its crown's shade. No shadow map draws that so far away: pale, the
 * trunk would be lost before the sky, and the crown would hover.
 */
const belowCrown = 0.55;

/** Adds a trunk from the ground to `end`. `thin` is its radius there as a share of that at its foot. */
export function addTrunk(form: Form, wood: readonly Vector3[], end: Vector3, like: BufferGeometry, thin = 0.3): void {
  const foot = wood.filter(({ y }) => y < 0.12 * end.y);
  if (foot.length === 0) return;
  const middle = middleOf(foot).setY(-sunkShare * end.y);
  // A little less than at its foot, where the trunk is thickest.
  const radiusM =
    (0.95 * foot.reduce((sum, at) => sum + Math.hypot(at.x - middle.x, at.z - middle.z), 0)) / foot.length;
  const bark = barkOf(like).map((value) => value * belowCrown);
  const corner = (side: number, from: Vector3): Corner => {
    const normal = new Vector3(
      Math.cos((side / trunkSides) * 2 * Math.PI),
      0,
      Math.sin((side / trunkSides) * 2 * Math.PI),
    );
    return {
      at: normal
        .clone()
        .multiplyScalar(from === end ? thin * radiusM : radiusM)
        .add(from),
      normal,
      color: bark,
      leaf: 0,
    };
  };
  for (let side = 0; side < trunkSides; side++) {
    form.add(corner(side, middle), corner(side, end), corner(side + 1, middle));
    form.add(corner(side + 1, middle), corner(side, end), corner(side + 1, end));
  }
}
