import { expect, it } from "vitest";
import { FacadeCell } from "../atlas/facadeCells";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { addShopFront } from "./shopFront";
import { shopName, shopRow } from "./shopSign";

const bays = [0, 3, 6].map((x0) => ({ x0, x1: x0 + 3, cell: FacadeCell.GASTRO }));
const eyesM = 1.6;

/** What looks to the street at the height of somebody's eyes, with its colour. */
function woodAtEyes(isPlain: boolean, key: number): string[] {
  const to = new ColorMeshBuilder(isPlain);
  addShopFront(to, { x0: 0, x1: 9, half: 6, height: 15, y0: -1, base: 0, key, side: 1, isFree: [false, false] }, bays, {
    signY: 3.3,
    hasAwning: true,
  });
  const {
    attributes: { position, normal, color },
    index,
  } = to.toGeometry(false);
  const seen = new Set<string>();
  for (let at = 0; at < index!.count; at += 3) {
    const corners = [0, 1, 2].map((i) => index!.getX(at + i));
    const heights = corners.map((i) => position.getY(i));
    if (normal.getZ(corners[0]) > -0.9 || Math.min(...heights) > eyesM || Math.max(...heights) < eyesM) continue;
    const across = corners.map((i) => position.getX(i));
    seen.add(
      [
        Math.min(...across).toFixed(2),
        Math.max(...across).toFixed(2),
        color.getX(corners[0]),
        color.getY(corners[0]),
        color.getZ(corners[0]),
      ].join(" "),
    );
  }
  return [...seen].sort();
}

it("a shop's posts have their places and colours on plain machines, too", () => {
  const shops = Array.from({ length: 20 }, (_, key) => woodAtEyes(false, key));
  expect(shops[0]).toHaveLength(4);
  expect(new Set(shops.map((posts) => posts.join())).size).toBeGreaterThan(4);
  expect(shops.map((_, key) => woodAtEyes(true, key))).toEqual(shops);
});

it.each([1, -1] as const)("next door to a shop, no other one sells the same, on side %d", (side) => {
  const names = new Set<string>();
  // Two houses in each block. On the street's left side, a block's x runs against the street's direction.
  const houses = Array.from({ length: 80 }, (_, i) => {
    const x0 = side * ((i % 2) - 0.5) * 9 - 4.5;
    return {
      x0,
      x1: x0 + 9,
      half: 6,
      height: 15,
      y0: -1,
      base: 0,
      key: 9 + 18 * Math.floor(i / 2),
      side,
      isFree: [false, false] as const,
    };
  });
  const goods = houses.map((house, i) => {
    const cell = i % 3 === 0 ? FacadeCell.SHOP : FacadeCell.SHOP2;
    names.add(shopName(house, cell));
    return shopRow(house, cell) % 8;
  });
  expect(goods.filter((one, i) => one === goods[i + 1])).toEqual([]);
  expect(names.size).toBeGreaterThan(9);
});
