import type { DataTexture } from "three";
import { expect, it } from "vitest";
import { FacadeCell } from "../atlas/facadeCells";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { shopLights } from "./shopLights";
import { StreetGlow } from "./streetGlow";

/** Light of lamps and of shops at a place, and the street's height there. */
function seen(
  {
    uniforms: {
      tStreetGlow,
      uGlowFrame: { value: frame },
    },
  }: StreetGlow,
  x: number,
  z: number,
): number[] {
  const { data, width } = (tStreetGlow.value as DataTexture).image;
  const [column, row] = [(x - frame.x) * frame.z, (z - frame.y) * frame.z].map((share) => Math.floor(share * width));
  const [lamps, shops, height] = (data as Uint8Array).subarray(4 * (row * width + column));
  return [lamps, shops, Math.round(frame.w + 64 * (height / 255 - 0.5))];
}

it("knows where lamps and shops shine, wherever the camera has gone, until their section goes", () => {
  const night = { value: 0 };
  const glow = new StreetGlow(night);
  const remove = glow.add({
    lamps: [
      { x: 1000, y: 50, z: -300 },
      { x: 1100, y: 54, z: -300 },
    ],
    shops: [{ x: 1020, z: -300 }],
  });
  const { version } = glow.uniforms.tStreetGlow.value;
  glow.follow({ x: 1000, y: 0, z: -300 });
  expect(glow.uniforms.tStreetGlow.value.version).toBe(version);

  night.value = 1;
  for (const x of [1000, 1030, 1150]) {
    glow.follow({ x, y: 0, z: -300 });
    expect(seen(glow, 1001, -299)).toEqual([expect.closeTo(250, -1), 0, 50]);
    expect(seen(glow, 1021, -299)).toEqual([0, expect.closeTo(72, -1), 50]);
    expect(seen(glow, 1101, -299)[2]).toBe(54);
    expect(seen(glow, 1050, -280).slice(0, 2)).toEqual([0, 0]);
  }
  remove();
  glow.follow({ x: 1150, y: 0, z: -300 });
  expect(seen(glow, 1001, -299).slice(0, 2)).toEqual([0, 0]);
  glow.dispose();
});

it("lets light fall out of shop windows alone, all along their wall", () => {
  const builder = new ColorMeshBuilder();
  const wall = (x: number, cell: FacadeCell) =>
    builder.box(x, 0, 0, x + 6, 3, 8, 0xffffff, { uv: { cell, su: 3, sv: 3, y0: 0 }, skip: ["+z", "-x", "+x"] });
  wall(0, FacadeCell.SHOP2);
  wall(20, FacadeCell.NK_WIN);
  expect(shopLights(builder.toGeometry(true)).toSorted((a, b) => a.x - b.x)).toEqual(
    [1, 3, 5].map((x) => ({ x: expect.closeTo(x), z: expect.closeTo(-1) })),
  );
});
