import { expect, it } from "vitest";
import { FacadeCell } from "../atlas/facadeCells";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { buildGroundFloor } from "./groundFloor";

const { DOOR, SHOP, GZ_GROUND, GZ_WIN } = FacadeCell;

it.each([
  { house: "a wide plain one", cell: DOOR, wideM: 16, bays: 5, doors: 1 },
  { house: "one that is hardly wider than its door", cell: DOOR, wideM: 4, bays: 1, doors: 1 },
  { house: "one with shops", cell: SHOP, wideM: 10, bays: 3, doors: 1 },
  { house: "one with room for a shop alone", cell: SHOP, wideM: 4, bays: 1, doors: 0 },
  { house: "one with arches", cell: GZ_GROUND, wideM: 10, bays: 3, doors: 1 },
])("nobody looks for the right door: $house", ({ cell, wideM, bays, doors }) => {
  for (let key = 0; key < 40; key++) {
    const plot = {
      x0: -3,
      x1: wideM - 3,
      half: 6,
      height: 15,
      y0: -1,
      base: 0,
      key,
      side: 1 as const,
      isFree: [false, false] as const,
    };
    const build = () =>
      buildGroundFloor(new ColorMeshBuilder(), plot, {
        cell,
        window: GZ_WIN,
        wall: 0xffffff,
        highM: 4.2,
        wideM: 3.2,
        seed: 5,
      });
    const floor = build();
    expect(floor.bays).toHaveLength(bays);
    expect(floor.bays.filter((bay) => bay.cell === DOOR)).toHaveLength(doors);
    expect(new Set(floor.bays.map((bay) => bay.cell)).size).toBeLessThanOrEqual(2);
    expect(build()).toEqual(floor);
  }
});
