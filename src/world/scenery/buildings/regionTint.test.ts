import { Color } from "three";
import { expect, it } from "vitest";
import type { ModelPart } from "../../files/models/worldModel";
import type { ThemeId } from "../../records";
import { regionTint } from "./regionTint";

const painted = (region: ThemeId, model: string, part: string) => {
  const color = new Color(0x123456);
  regionTint(region, model)?.(color, { name: part } as ModelPart);
  return color.getHex();
};

it("paints the same house in each region's colours, and lets snow lie on all roofs in winter", () => {
  const regions: ThemeId[] = ["lake", "coast", "canyon", "farmland"];
  expect(new Set(regions.map((region) => painted(region, "house_suburb_a", "putz_wand"))).size).toBe(4);
  expect([
    painted("winter", "barn_small", "dach_ziegel"),
    painted("winter", "hs_chalet_schnee", "dach_schnee"),
  ]).toEqual([0xf2f5f8, 0x123456]);
  expect([painted("winter", "house_a", "blumen"), painted("winter", "market_stall", "frucht_rot")]).not.toContain(
    0x123456,
  );
  expect([painted("coast", "hs_strandhaus", "putz_wand"), painted("coast", "sheep", "putz_wand")]).toEqual([
    0x123456, 0x123456,
  ]);
});

it("builds walls of yards by the sea of the street's grey stone, and leaves them yellow among vines", () => {
  const [wall, amongVines] = (["coast", "vineyard"] as const).map((region) =>
    painted(region, "stone_wall_low", "stone_mauer"),
  );
  expect(Math.abs((wall >> 16) - (wall & 255))).toBeLessThan(20);
  expect(amongVines).toBe(0x123456);
});
