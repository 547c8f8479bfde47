import { BufferAttribute, BufferGeometry } from "three";
import { expect, it } from "vitest";
import { plantGeometry } from "./plantParts";
import { fewerSprays, markSnow, markSprays } from "./sprays";

/** Two triangles that share an edge, one by itself whose tip comes last, and one of wood. */
const crown = () =>
  new BufferGeometry()
    .setAttribute(
      "position",
      new BufferAttribute(
        new Float32Array([
          0, 0, 0, 1, 0, 0, 0, 1, 0, 1, 0, 0, 1, 1, 0, 0, 1, 0, 5, 0, 0, 6, 0, 0, 5.5, 3, 0, 8, 0, 0, 9, 0, 0, 8.5, 3,
          0,
        ]),
        3,
      ),
    )
    .setAttribute("aLeaf", new BufferAttribute(new Float32Array([1, 1, 1, 1, 1, 1, 1, 1, 1, 0, 0, 0]), 1));

it.each([
  { form: "full", isLight: false, marks: [5, 5, 5, 5, 5, 5, 3, 4, 2, 0, 0, 0] },
  { form: "light", isLight: true, marks: [5, 5, 5, 5, 5, 5, 7, 8, 6, 0, 0, 0] },
])("tells loose leaves of a $form form from its blossom and its wood", ({ isLight, marks }) => {
  const geometry = crown();
  markSprays(geometry, isLight);
  expect([...geometry.attributes.aLeaf.array]).toEqual(marks);
});

it("marks only those triangles as snow that come from its part of the model", () => {
  const geometry = crown();
  const part = (name: string, triangles: number) => ({
    name,
    geometry: new BufferGeometry().setAttribute("position", new BufferAttribute(new Float32Array(9 * triangles), 3)),
  });
  markSnow(geometry, [part("leaves_sprays", 2), part("schnee_polster", 1), part("rinde", 1)]);
  expect([...geometry.attributes.aLeaf.array]).toEqual([1, 1, 1, 1, 1, 1, 10, 11, 12, 0, 0, 0]);
});

it("keeps some of the sprays for the distance, larger, and neither blossom nor wood", () => {
  const geometry = plantGeometry(
    ...([3, 3, 3, 1, 1].map((size) => new Float32Array(size * 3 * 12)) as Parameters<typeof plantGeometry>),
  );
  const { position, aLeaf } = geometry.attributes;
  for (let i = 0; i < position.count; i++) {
    position.setXYZ(i, i % 3 === 1 ? 1 : 0, i % 3 === 2 ? 1 : 0, Math.floor(i / 3));
    aLeaf.setX(i, i < 27 ? 2 + (i % 3) : i < 30 ? 5 : 0);
  }
  const { position: few, aLeaf: marks } = fewerSprays(geometry, 3).attributes;
  expect([...marks.array]).toEqual([6, 7, 8, 6, 7, 8, 6, 7, 8]);
  expect([0, 3, 6].map((i) => few.getZ(i))).toEqual([1, 4, 7]);
  expect(few.getX(1) - few.getX(0)).toBeGreaterThan(1.2);
});
