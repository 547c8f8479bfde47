import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { readPerson } from "../../../../tests/tools/people";
import { bakeStyle } from "../../riders/crowd/bake/bakeStyle";
import { pedestrianStyles } from "../../riders/crowd/styles";
import { stillForm } from "./nearShapes";

const woman = pedestrianStyles.find(({ id }) => id === "woman_casual")!;

it.each([
  { clip: "Idle", tallM: [1.6, 1.8] },
  { clip: "Sit", tallM: [1.1, 1.45] },
] as const)("$clip: a light form on its feet, with marks where clothes and skin are", async ({ clip, tallM }) => {
  const { scene, animations } = await readPerson(woman.file);
  const shape = stillForm(whole(bakeStyle(woman, "both", scene, animations))!, clip)!;
  shape.computeBoundingBox();
  const { min, max } = shape.boundingBox!;
  expect(Math.abs(min.y)).toBeLessThan(0.06);
  expect(max.y).toBeGreaterThan(tallM[0]);
  expect(max.y).toBeLessThan(tallM[1]);
  expect(shape.index!.count / 3).toBeLessThan(1200);
  const colours = new Set(
    Array.from({ length: shape.attributes.color.count }, (_, i) =>
      [0, 1, 2].map((axis) => shape.attributes.color.getComponent(i, axis)).join(),
    ),
  );
  expect([...colours]).toEqual(expect.arrayContaining(["1,0,1", "0,1,1", "1,1,0"]));
});
