import { Texture } from "three";
import { expect, it } from "vitest";
import { cityLook, themePresets } from "../../routes/themes";
import type { ThemePreset } from "../../records";
import type { Tier } from "../../quality/tiers";
import { PhotoTexturePacks } from "./photoTexturePacks";
import { TerrainMaterial } from "./terrainMaterial";
import { baseTexturePack } from "./texturePacks";
import type { WorldTextureSet } from "./worldTextures";

const textures = { terrainDetail: new Texture(), terrainNormal: new Texture() } as unknown as WorldTextureSet;

it.each([
  {
    name: "lake",
    theme: themePresets.lake,
    tier: "low",
    photos: ["grass", "sand"],
    key: "LOWLAND-MEADOWS-SAND_PHOTO-GRASS_PHOTO",
  },
  {
    name: "city",
    theme: cityLook,
    tier: "medium",
    photos: ["grass", "sand"],
    key: "LOWLAND-LAWNS-SAND_PHOTO-GRASS_PHOTO-WORLD_PHOTO",
  },
  { name: "canyon", theme: themePresets.canyon, tier: "low", photos: ["sand"], key: "SAND_PHOTO-SOIL_PHOTO" },
  {
    name: "winter",
    theme: themePresets.winter,
    tier: "high",
    photos: ["grass", "snow"],
    key: "SNOW_PHOTO-GRASS_PHOTO-WORLD_PHOTO-WORLD_PHOTO_NOR",
  },
] satisfies { name: string; theme: ThemePreset; tier: Tier; photos: string[]; key: string }[])(
  "$name on $tier: only what its ground shows, and frees what comes late",
  async ({ theme, tier, photos, key }) => {
    const packs = new PhotoTexturePacks(tier, false, baseTexturePack, async () => undefined);
    const ground = new TerrainMaterial({ theme, seed: 1, textures, set: baseTexturePack, photos: packs });
    expect(ground.material.customProgramCacheKey()).toBe(`quenmark-terrain-${key}`);

    const freed: string[] = [];
    const loading = ground.loadPhotos(async (file) => {
      const tex = new Texture();
      tex.addEventListener("dispose", () => freed.push(file.split("_")[0]));
      return { tex, lum: 0.2 };
    });
    ground.dispose();
    await loading;
    expect(freed.toSorted()).toEqual(photos);
    packs.dispose();
  },
);
