import { expect, it } from "vitest";
import type { CityBlock } from "../../records";
import { FacadeCell, facadeCellOrigin } from "../atlas/facadeCells";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { addStoreys, plotOf, wallTiles } from "./houseParts";
import { houseOn, houseReach } from "./houseReach";
import { buildStreetFront } from "./streetFront";

const { GZ_WIN, PUTZ, BRICK } = FacadeCell;
const cellAt = (u: number, v: number) =>
  [GZ_WIN, PUTZ, BRICK].find((cell) => facadeCellOrigin(cell).every((at, i) => Math.abs(at - [u, v][i]) < 0.01));

it.each([1, -1] as const)(
  "has windows to the street and to a lane, but none that the next house's roof would cut, on side %d",
  (side) => {
    const block = (at: number): CityBlock => ({
      x: at,
      z: side * 20,
      ax: 1,
      az: 0,
      side,
      off: 20,
      w: 10,
      d: 12,
      h: 15,
      at,
      pick: 0.5,
      style: "block",
    });
    // The next house leans on it further along the route; before it, there is a lane.
    const house = houseOn(block(100), houseReach(block(100), block(80), block(110)));
    const to = new ColorMeshBuilder();
    to.frame(house.x, 0, house.z, side < 0 ? Math.PI : 0);
    addStoreys(to, plotOf(house, 0, 0), 4, 15, 0xffffff, wallTiles(GZ_WIN, 2.4, 3.4, 4));
    const { normal, aCell } = to.toGeometry(true).attributes;
    const facing = (x: number, z: number) => {
      const corner = Array.from({ length: normal.count }, (_, i) => i).find(
        (i) => normal.getX(i) * x + normal.getZ(i) * z > 0.9,
      )!;
      return cellAt(aCell.getX(corner), aCell.getY(corner));
    };
    expect([facing(0, -side), facing(-1, 0)]).toEqual([GZ_WIN, GZ_WIN]);
    expect([PUTZ, BRICK]).toContain(facing(1, 0));
  },
);

it("lays a pavement along the outside of a bend without covering the road", () => {
  const [kerbM, radiusM] = [6, 40];
  const block: CityBlock = {
    x: 0,
    z: 20,
    ax: 1,
    az: 0,
    side: 1,
    off: 20,
    w: 14,
    d: 12,
    h: 15,
    at: 100,
    pick: 0.5,
    style: "block",
  };
  const [main, glass, walk, detail] = Array.from({ length: 4 }, () => new ColorMeshBuilder());
  const dRoadAt = (x: number, z: number) => Math.abs(Math.hypot(x, z + radiusM) - radiusM);
  buildStreetFront({ main, glass, walk, detail }, block, 0, () => 0, kerbM, { altAt: () => 0, dRoadAt });
  const { position } = walk.toGeometry(true).attributes;
  const middle = (i: number, axis: number) => (position.getComponent(i, axis) + position.getComponent(i + 1, axis)) / 2;
  const off = Array.from({ length: position.count / 4 }, (_, i) => dRoadAt(middle(4 * i, 0), middle(4 * i, 2)));
  expect(Math.min(...off)).toBeGreaterThan(kerbM - 0.1);
});
