import { BufferAttribute, BufferGeometry } from "three";
import { expect, it } from "vitest";
import { markSprays } from "./sprays";

/** Two triangles that share an edge, one by itself whose tip comes last, and one of wood. */
const crown = () => new BufferGeometry()
  .setAttribute("position", new BufferAttribute(new Float32Array([
    0, 0, 0, 1, 0, 0, 0, 1, 0, 1, 0, 0, 1, 1, 0, 0, 1, 0,
    5, 0, 0, 6, 0, 0, 5.5, 3, 0,
    8, 0, 0, 9, 0, 0, 8.5, 3, 0,
  ]), 3))
  .setAttribute("aLeaf", new BufferAttribute(new Float32Array([1, 1, 1, 1, 1, 1, 1, 1, 1, 0, 0, 0]), 1));

it.each([
  { form: "full", isLight: false, marks: [5, 5, 5, 5, 5, 5, 3, 4, 2, 0, 0, 0] },
  { form: "light", isLight: true, marks: [5, 5, 5, 5, 5, 5, 7, 8, 6, 0, 0, 0] },
])("tells loose leaves of a $form form from its blossom and its wood", ({ isLight, marks }) => {
  const geometry = crown();
  markSprays(geometry, isLight);
  expect([...geometry.attributes.aLeaf.array]).toEqual(marks);
});
