import { pointOf } from "../../kit/mesh";
import { normalAt, type Shape } from "../../kit/shapes";
import { minus, type Point, times } from "../../kit/vectors";
import { bodyShape } from "./body";
import type { Form } from "./form";

const forms: Record<string, Partial<Form>> = {
  rund: { girth: 1 },
  schmal: { girth: -0.8 },
  alt: { age: 1 },
  afrikanisch: { africanFace: 1 },
  asiatisch: { asianFace: 1 },
};

/** Morph targets of a body: how far each vertex must move to lie on the skin of another one. */
export function bodyMorphs(positions: readonly number[], form: Form): Record<string, number[]> {
  const own = bodyShape(form);
  const vertices = Array.from({ length: positions.length / 3 }, (_, i) => pointOf(positions, i));
  const heights = vertices.map((at) => own(...at));
  return Object.fromEntries(
    Object.entries(forms).map(([name, change]) => {
      const other = bodyShape({ ...form, ...change });
      return [name, vertices.flatMap((at, i) => rounded(minus(pulled(at, other, heights[i]), at)))];
    }),
  );
}

function pulled(start: Point, shape: Shape, height: number): Point {
  let at = start;
  for (let step = 0; step < 4; step++) {
    const distance = shape(...at) - height;
    if (Math.abs(distance) < 5e-5) break;
    at = minus(at, times(normalAt(shape, at, 0.003), distance));
  }
  return at;
}

/** Rounds a move to a sixteenth of a millimetre, so that the file stays small. */
const rounded = (move: Point): Point => [
  Math.round(move[0] * 16384) / 16384,
  Math.round(move[1] * 16384) / 16384,
  Math.round(move[2] * 16384) / 16384,
];
