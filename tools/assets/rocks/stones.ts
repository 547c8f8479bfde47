import { goldenAngle } from "../../../src/core/numbers";
import { chance } from "../kit/chance";
import { covered, snowed } from "../kit/growth/cover";
import { boxOf, fitted, joined, type Mesh } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { boulder, type BoulderShape } from "./boulder";

export interface RockForm extends Omit<BoulderShape, "radius"> {
  /** Width, height and depth of all stones together. */
  sizeM: Point;
  /** How many lie there; 1 if not given. */
  stones?: number;
  /** Many of one size, strewn about, rather than a large one with others at its foot. */
  isStrewn?: boolean;
  colours: Ramp;
  moss?: number;
  snow?: number;
}

/** As green as possible: the program would take anything greener for foliage. */
const moss: Ramp = [0x32331a, 0x55562a, 0x7c7d42];

export function stones(name: string, form: RockForm, isLow: boolean): Part[] {
  const { stones: count = 1, sizeM } = form;
  const most = isLow ? 245 : 1180;
  // Leaves out stones where each would get fewer than eight triangles.
  const every = Math.ceil((count * 8) / most);
  const [large, ...small] = placesOf(name, form).filter((_, i) => i % every === 0);
  // The large stone of a group gets half of the triangles; strewn ones share them equally.
  const each =
    form.isStrewn || count === 1
      ? [(most * every) / count, (most * every) / count]
      : [most * 0.5, (most * 0.5) / small.length];
  const mesh = joined(
    ...[large, ...small].map(({ at, radius }, i) =>
      boulder(`${name} ${i}`, at, { ...form, radius }, each[i === 0 ? 0 : 1]),
    ),
  );
  return finished(mesh, sizeM, form);
}

/** Stretches a rock to its size, and puts moss or snow on top. */
export function finished(
  mesh: Mesh,
  [width, height, depth]: Point,
  { colours, moss: mossy, snow }: Pick<RockForm, "colours" | "moss" | "snow">,
): Part[] {
  const grown = fitted(mesh, boxOf([mesh]), { min: [-width / 2, 0, -depth / 2], max: [width / 2, height, depth / 2] });
  const parts: Part[] = [{ material: "rock", mesh: grown, paint: { ramp: colours } }];
  if (mossy)
    return covered(parts, { material: "moss", colours: moss, share: mossy, steepest: 0.25, patchM: height * 0.35 });
  return snow ? snowed(parts, snow, 0.4, height * 0.6) : parts;
}

function placesOf(
  name: string,
  { stones: count = 1, sizeM: [width, height, depth], isStrewn }: RockForm,
): { at: Point; radius: Point }[] {
  const draw = chance(`${name} places`);
  const half: Point = [width / 2, height / 2, depth / 2];
  if (count === 1) return [{ at: [0, half[1] * 0.75, 0], radius: half }];
  return Array.from({ length: count }, (_, i) => {
    const turn = i * goldenAngle + draw.between(-0.3, 0.3);
    if (isStrewn) {
      const out = Math.sqrt((i + 0.5) / count) * draw.between(0.85, 1.1);
      const size = height * (0.62 - 0.28 * out) * draw.between(0.65, 1.2);
      const radius: Point = [size * draw.between(0.9, 1.4), size * 0.8, size * draw.between(0.9, 1.4)];
      return { at: [Math.cos(turn) * out * half[0], size * 0.5, Math.sin(turn) * out * half[2]], radius };
    }
    const size = i === 0 ? 1 : draw.between(0.3, 0.62);
    const out = i === 0 ? 0.1 : draw.between(0.5, 0.75);
    return {
      at: [Math.cos(turn) * out * half[0], half[1] * size * 0.7, Math.sin(turn) * out * half[2]],
      radius: [half[0] * 0.62 * size, half[1] * size * 1.1, half[2] * 0.62 * size],
    };
  });
}
