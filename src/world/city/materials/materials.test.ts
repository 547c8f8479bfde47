import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { facadeAtlasTexture } from "../atlas/facadeAtlasTexture";
import { currentQuality, qualityPreset, setCurrentQuality } from "../../quality/preset";
import { texturePackFor } from "../../terrain/surface/texturePacks";
import { PhotoTexturePacks } from "../../terrain/surface/photoTexturePacks";
import { BridgeMaterials, sharedBridgeMaterials } from "./bridge/bridgeMaterials";
import { paintLockFence } from "./bridge/lockFence";
import { facadeMaterial } from "./facadeMaterial";
import { disposeModernMaterials, modernMaterials } from "./modernMaterials";

const looks = { roughness: 0.9, metalness: 0, glassRough: 0.1, glassMetal: 0.3 };

it.each([
  { tier: "low", name: "fassade", key: "city-atlas-fassade-0-1" },
  { tier: "high", name: "fassade", key: "city-atlas-fassade-1-1" },
  { tier: "high", name: "glas", key: "city-atlas-glas-0-1" },
  { tier: "high", name: "boden", licht: false, key: "city-atlas-boden-0-0" },
] as const)("gives $name on $tier a shader of its own", ({ tier, key, ...options }) => {
  const usual = currentQuality();
  setCurrentQuality(qualityPreset(tier, false));
  try {
    expect(facadeMaterial(facadeAtlasTexture(), { ...looks, ...options }).customProgramCacheKey()).toBe(key);
  } finally {
    setCurrentQuality(usual);
  }
});

it("makes modern buildings' materials anew after their end", () => {
  const first = modernMaterials();
  expect(modernMaterials()).toBe(first);
  disposeModernMaterials();
  disposeModernMaterials();
  expect(modernMaterials().haut).not.toBe(first.haut);
  disposeModernMaterials();
});

it("makes fence, arches and track once and only when asked, and frees them with the rest", () => {
  const materials = new BridgeMaterials();
  const { zaun, bogen } = materials;
  expect([materials.zaun, materials.bogen]).toEqual([zaun, bogen]);
  let freed = 0;
  for (const thing of [zaun, zaun.map!, bogen, bogen.normalMap!, materials.glas])
    thing.addEventListener("dispose", () => freed++);
  materials.dispose();
  expect(freed).toBe(5);
  expect(sharedBridgeMaterials()).toBe(sharedBridgeMaterials());
  expect(sharedBridgeMaterials(materials)).toBe(materials);
});

it("lays photos over stone once there are any", () => {
  const materials = new BridgeMaterials();
  const packs = (tier: "low" | "medium") =>
    new PhotoTexturePacks(tier, true, texturePackFor("city"), async () => undefined);
  const plain = materials.stein.customProgramCacheKey();
  materials.usePhotos(packs("low"));
  expect(materials.stein.customProgramCacheKey()).toBe(plain);
  materials.usePhotos(packs("medium"));
  expect(materials.stein.customProgramCacheKey()).not.toBe(plain);
});

it("hangs so many locks that the fence is solid in the middle and seen through at its edges", () => {
  const [width, height] = [512, 256];
  const bytes = whole(paintLockFence(width, height));
  const solid = (from: number, to: number) => {
    let count = 0;
    for (let i = from * width; i < to * width; i++) if (bytes[4 * i + 3] >= 128) count++;
    return count / (to - from) / width;
  };
  expect(solid(0, 2)).toBe(1);
  expect(solid(100, 160)).toBeGreaterThan(0.7);
  expect(solid(240, 250)).toBeLessThan(0.6);
});
