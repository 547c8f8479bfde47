import { Vector3 } from "three";
import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { footShadows } from "./footShadows";

const sizes: Record<string, { x: number; y: number; z: number }> = {
  lamp: { x: 1, y: 5, z: 0.4 }, fence: { x: 3, y: 1, z: 0.1 }, rug: { x: 2, y: 0.1, z: 2 }, church: { x: 12, y: 30, z: 20 },
};
const groundAt = (x: number) => 100 + 0.1 * x;

it.each([
  { name: "lamp", aboveM: 0, reachM: [0.8, 0.65] },
  { name: "fence", aboveM: 0, reachM: [2.05, 0.6] },
  { name: "rug", aboveM: 0, reachM: undefined },
  { name: "church", aboveM: 0, reachM: undefined },
  { name: "lamp", aboveM: 4, reachM: undefined },
])("a $name $aboveM m above the ground has a shadow of $reachM", ({ name, aboveM, reachM }) => {
  const placed = [{ name, x: 50, y: groundAt(50) + aboveM, z: 20, yaw: 0, scale: 1 }];
  const shelf = { size: (of: string) => sizes[of] } as never;
  const [shadow] = whole(footShadows({ placed, people: [], shelf, groundAt }, new Vector3(50, 105, 20)));
  shadow?.computeBoundingBox();
  const box = shadow?.boundingBox;
  expect(box && [box.max.x, box.max.z].map((edge) => +edge.toFixed(2))).toEqual(reachM);
  // It follows the slope, and faces up.
  if (box) expect(box.max.y - box.min.y).toBeCloseTo(0.2 * box.max.x, 3);
  const array = shadow?.attributes.position.array ?? [];
  for (let i = 0; i < array.length; i += 9) {
    const [ax, az, bx, bz] = [array[i + 3] - array[i], array[i + 5] - array[i + 2], array[i + 6] - array[i], array[i + 8] - array[i + 2]];
    expect(az * bx - ax * bz).toBeGreaterThan(-1e-6);
  }
});
