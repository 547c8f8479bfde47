import { type DataTexture, MeshStandardMaterial } from "three";
import { expect, it, vi } from "vitest";
import { type Tier, tiers } from "../../quality/tiers";
import type { ReadPhoto } from "./photoBytes";
import { applyPhotoTextures, usePackChannel } from "./photoSurface";
import { PhotoTexturePacks } from "./photoTexturePacks";
import { texturePackFor } from "./texturePacks";

/** Stands in for the loading of photos: each is of one even grey, by which tests tell them apart. */
function photos(grey: (file: string) => number | undefined = () => 100) {
  const asked: string[] = [];
  const read: ReadPhoto = async (file, size) => {
    asked.push(`${file} ${size}`);
    const value = grey(file);
    return value === undefined ? undefined : new Uint8ClampedArray(4 * size * size).fill(value);
  };
  return { asked, read };
}

it.each([
  { tier: "low", ground: [], normals: 0 },
  { tier: "medium", ground: ["rock_face_lum_1k.jpg 512"], normals: 0 },
  { tier: "high", ground: ["rock_face_lum_1k.jpg 1024"], normals: 4 },
] satisfies { tier: Tier; ground: string[]; normals: number }[])(
  "loads what a world on tier $tier shows, and no more",
  async ({ tier, ground, normals }) => {
    const { asked, read } = photos();
    const packs = new PhotoTexturePacks(tier, false, undefined, read);
    await packs.ready();
    expect(asked.slice(0, 1)).toEqual(ground);
    expect(asked.filter((file) => file.includes("_nor_"))).toHaveLength(normals);
    packs.dispose();
  },
);

it("loads finer photos when the tier rises, never coarser ones, and normals only if the world began with them", async () => {
  const { asked, read } = photos();
  const packs = new PhotoTexturePacks("medium", false, undefined, read);
  packs.want("ultra");
  for (const tier of tiers) packs.want(tier);
  await packs.ready();
  expect(asked.filter((file) => file.startsWith("rock_face"))).toEqual([
    "rock_face_lum_1k.jpg 512",
    "rock_face_lum_1k.jpg 512",
    "rock_face_lum_2k.jpg 2048",
    "rock_face_lum_1k.jpg 1024",
  ]);
  expect(asked.some((file) => file.includes("_nor_"))).toBe(false);
  expect(packs.tTerrain.value.image.width).toBe(2048);
  // One texture of 2048² and four of 1024², each with its mipmaps, and two normal maps of one texel.
  expect(packs.gpuMB).toBeCloseTo((4 + 4) * 4 * 1.333, 1);
  packs.dispose();
});

it("leaves missing photos neutral, tells each step, and goes on after one that fails", async () => {
  const { read } = photos((file) => (file.startsWith("plaster") ? 51 : /roof|planks/.test(file) ? undefined : 200));
  const packs = new PhotoTexturePacks("medium", false, undefined, async (file, size) => {
    if (file.includes("rocky_terrain")) throw new Error("broken canvas");
    return read(file, size);
  });
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  let steps = 0;
  packs.onLoad(() => {
    steps++;
  });
  await packs.ready();
  expect(warn.mock.calls).toEqual([["Fototextur", new Error("broken canvas")]]);
  warn.mockRestore();
  expect(steps).toBe(1 + 5);
  expect(packs.mBuild.value.toArray()).toEqual([expect.closeTo(0.2, 9), 1, 1, 1]);
  expect(Array.from(packs.tBuild.value.image.data!.slice(0, 4))).toEqual([51, 255, 255, 255]);
  expect([packs.tMacro.value.image.width, packs.tBuild2.value.image.width]).toEqual([1, 512]);
  expect(packs.road.stone?.normal).toBeUndefined();
  packs.dispose();
});

it("frees a photo that arrives too late, and tells nobody", async () => {
  let arrive = () => {};
  const arrival = new Promise<void>((done) => {
    arrive = done;
  });
  const { asked, read } = photos();
  const packs = new PhotoTexturePacks("medium", false, undefined, async (file, size) => {
    await arrival;
    return read(file, size);
  });
  const before = packs.tTerrain.value;
  let steps = 0;
  packs.onLoad(() => {
    steps++;
  });
  await Promise.resolve();
  packs.dispose();
  arrive();
  await packs.ready();
  // Only the four photos of the first layer were asked for.
  expect([packs.tTerrain.value === before, steps, asked.length]).toEqual([true, 1, 4]);
});

it("shows one channel of a layer on a material, and lets go of each copy", async () => {
  const { read } = photos(() => 102);
  const packs = new PhotoTexturePacks("medium", false, undefined, read);
  const material = new MeshStandardMaterial();
  const refresh = usePackChannel(material, packs.tBuild2, packs.mBuild2, 1, 3);
  const first = material.map!;
  const freed: unknown[] = [];
  first.addEventListener("dispose", () => freed.push(first));
  await packs.ready();
  refresh();
  refresh();
  const second = material.map as DataTexture;
  second.addEventListener("dispose", () => freed.push(second));
  expect([freed, second.repeat.toArray(), second.image.width]).toEqual([[first], [3, 3], 512]);
  material.dispose();
  expect(freed).toEqual([first, second]);
  packs.dispose();
});

it("changes nothing on the lowest tier", () => {
  const packs = new PhotoTexturePacks("low", false);
  const material = new MeshStandardMaterial();
  const key = material.customProgramCacheKey();
  applyPhotoTextures(material, packs);
  expect(material.customProgramCacheKey()).toBe(key);
  packs.dispose();
});

it("lays a theme's photos and scales over the common ones", () => {
  const { rock2k, snowMacro, scale, asphalt } = texturePackFor("winter");
  expect([rock2k, snowMacro, asphalt.map]).toEqual([null, 0.3, "asphalt_02_diff_1k.jpg"]);
  expect(Object.entries(scale).filter(([, factor]) => factor !== 1)).toEqual([
    ["rock", 0.7],
    ["forest", 0.75],
    ["grass", 0.8],
    ["snow", 0.8],
  ]);
});
