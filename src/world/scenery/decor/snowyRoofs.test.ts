import { BufferAttribute, BufferGeometry, Color, Vector3 } from "three";
import { expect, it } from "vitest";
import type { ModelPart } from "../../files/models/worldModel";
import { withSnowyRoofs } from "./snowyRoofs";

/** A level row of tiles, 2 m wide: two triangles that look up. */
const row = (from: number, to: number, y: number) => [
  [-1, y, from],
  [-1, y, to],
  [1, y, to],
  [-1, y, from],
  [1, y, to],
  [1, y, from],
];
/** A triangle that stands upright, as between two rows of tiles, or on a steep roof. */
const upright = (z: number, low: number, high: number) => [
  [-1, low, z],
  [1, low, z],
  [1, high, z],
];

function part(name: string, corners: readonly (readonly number[])[]): ModelPart {
  const list = (numbers: readonly number[]) => new BufferAttribute(new Float32Array(numbers), 3);
  const geometry = new BufferGeometry()
    .setAttribute("position", list(corners.flat()))
    .setAttribute("color", list(corners.flatMap(() => [0.3, 0.1, 0.1])));
  geometry.computeVertexNormals();
  return { name, geometry, color: new Color(0.3, 0.1, 0.1) };
}

it("lays one layer of snow over all rows of a roof, down to its edges, and none on steep roofs or walls", () => {
  const [wall, roof] = [
    part("putz_wand", upright(2, 0, 3)),
    part("dach_ziegel", [...row(0, 1, 3.04), ...upright(1, 3, 3.04), ...row(1, 2, 3), ...upright(0, 3, 9)]),
  ];
  const { parts } = withSnowyRoofs(
    { name: "barn", size: new Vector3(2, 9, 2), parts: [wall, roof] },
    new Color(1, 1, 1),
  );
  expect(parts.map(({ name, geometry }) => [name, geometry.attributes.position.count / 3])).toEqual([
    ["putz_wand", 1],
    ["schnee", 4 + 6 * 2],
    ["dach_ziegel", 1],
  ]);
  const { position } = parts[1].geometry.attributes;
  const tops = Array.from({ length: position.count }, (_, i) => [position.getZ(i), position.getY(i)] as const).filter(
    ([, y]) => y > 3.1,
  );
  // Where the rows meet, no step is left.
  expect(new Set(tops.filter(([z]) => z === 1).map(([, y]) => y)).size).toBe(1);
});
