import { Group } from "three";
import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import type { Placed } from "../placement/placed";
import { eggSink } from "./eggSink";
import { addFootShades } from "./footShades";

const sizes: Record<string, { x: number; y: number; z: number }> = {
  lamp: { x: 1, y: 5, z: 0.4 },
  fence: { x: 3, y: 1, z: 0.1 },
  rug: { x: 2, y: 0.1, z: 2 },
  church: { x: 12, y: 30, z: 20 },
};
const groundAt = (x: number) => 100 + 0.1 * x;

function shadeOf(thing: Partial<Placed>, road: object[] = []) {
  const sink = eggSink(new Group());
  const placer = {
    placed: [{ name: "lamp", x: 50, y: groundAt(50), z: 20, yaw: 0, scale: 1, ...thing }],
    people: [],
    animals: [],
    shelf: { size: (name: string) => sizes[name] },
    groundAt,
    world: { theme: { ground: { snowLine: 1000 } } },
    section: { a: 0, b: 100, villages: [] },
    ground: { road: { things: road }, side: (d: number, lat: number) => [lat, d], roadYaw: () => 0 },
  };
  whole(addFootShades(placer as never, sink, true));
  return sink.decal;
}

it.each([
  { name: "lamp", aboveM: 0, reachM: [1.05, 0.9] },
  // A fence's shade ends with its piece, as the next one goes on there.
  { name: "fence", aboveM: 0, reachM: [1.5, 0.85] },
  { name: "church", aboveM: 1, reachM: [6.8, 10.8] },
  { name: "rug", aboveM: 0, reachM: undefined },
  { name: "lamp", aboveM: 4, reachM: undefined },
])("a $name $aboveM m above the ground darkens it as far as $reachM", ({ name, aboveM, reachM }) => {
  const [shade] = shadeOf({ name, y: groundAt(50) + aboveM });
  shade?.computeBoundingBox();
  const box = shade?.boundingBox;
  expect(box && [box.max.x - 50, box.max.z - 20].map((edge) => +edge.toFixed(2))).toEqual(reachM);
  // The shade follows the slope, and faces up.
  if (box) expect(box.max.y - box.min.y).toBeCloseTo(0.1 * (box.max.x - box.min.x), 3);
  const array = shade?.attributes.position.array ?? [];
  for (let i = 0; i < array.length; i += 9) {
    const [ax, az, bx, bz] = [
      array[i + 3] - array[i],
      array[i + 5] - array[i + 2],
      array[i + 6] - array[i],
      array[i + 8] - array[i + 2],
    ];
    expect(az * bx - ax * bz).toBeGreaterThan(0);
  }
});

it("follows the road's walls to the end of the section, and leaves alone what is only kept free", () => {
  const wall = { a: 90, b: 130, left: 7, right: 7.5 };
  const [shade] = shadeOf({ name: "rug" }, [wall, { a: 10, b: 13, left: 6, right: 9, isKeptFree: true }]);
  shade.computeBoundingBox();
  const { min, max } = shade.boundingBox!;
  expect([min.x, max.x, min.z, max.z].map((edge) => +edge.toFixed(2))).toEqual([6.2, 8.3, 90, 100]);
});
