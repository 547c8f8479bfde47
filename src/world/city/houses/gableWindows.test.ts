import { expect, it } from "vitest";
import { FacadeCell } from "../atlas/facadeCells";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { addGableWindows } from "./gableWindows";

it("puts rows of whole windows into a gable, and none where it is too narrow", () => {
  const rowsOf = (w: number) => {
    const to = new ColorMeshBuilder();
    const halfAt = (up: number) => (w / 2) * (1 - up / w);
    addGableWindows(to, 0, 0, halfAt, 0xffffff, { cell: FacadeCell.ALT_WIN, su: 1.9, sv: 3, y0: 0 });
    const { array } = to.toGeometry(true).attributes.position;
    for (let at = 0; at < array.length; at += 3) expect(Math.abs(array[at])).toBeLessThan(halfAt(array[at + 1]));
    return array.length / 12;
  };
  expect([1, 4, 8].map(rowsOf)).toEqual([0, 1, 3]);
});
