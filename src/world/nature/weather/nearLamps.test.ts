import { BoxGeometry, Group, InstancedMesh, Matrix4, Scene, Vector3, Vector4 } from "three";
import { expect, it } from "vitest";
import { findLamps } from "./nearLamps";

/** Lamps along a road, as a section has them. */
function lampsAt(places: readonly number[]): Group {
  const bulbs = new InstancedMesh(new BoxGeometry(), undefined, places.length);
  places.forEach((x, i) => {
    bulbs.setMatrixAt(i, new Matrix4().makeTranslation(x, 5, 0));
  });
  const group = new Group().add(bulbs);
  group.name = "lamps";
  return group;
}

it.each([
  { what: "two lamps", sections: [[10, 46, -20]], lit: [-20, 10] },
  {
    what: "the four nearest",
    sections: [
      [-40, -30, 5, 9],
      [-1, 33, 12],
    ],
    lit: [-1, 5, 9, 12],
  },
  { what: "none of a section out of sight", sections: [[3]], isHidden: true, lit: [] },
])("lights drops by $what", ({ sections, isHidden = false, lit }) => {
  const scene = new Scene();
  for (const places of sections) scene.add(Object.assign(lampsAt(places), { visible: !isHidden }));
  // Slots still filled by an earlier call.
  const slots = Array.from({ length: 4 }, () => new Vector4(1, 1, 1, 1));
  findLamps(scene, new Vector3(0, 100, 0), slots, 0.9);
  const shining = slots.filter(({ w }) => w > 0);
  expect(shining.map(({ x }) => x).sort((a, b) => a - b)).toEqual(lit);
  expect(shining.every(({ y, w }) => y === 5 && w === 0.9)).toBe(true);
});
