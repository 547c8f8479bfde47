import { baseTexturePack, texturePackFor } from "../../../src/world/terrain/surface/texturePacks";
import { themeTexturePacks } from "../../../src/world/terrain/surface/themeTexturePacks";
import type { PackKey } from "../../../src/world/terrain/surface/texturePack";

const packs = [baseTexturePack, ...(Object.keys(themeTexturePacks) as PackKey[]).map(texturePackFor)];
const city = ["ko_putz", "ko_ziegel", "ko_schiefer"].map((name) => `${name}_lum_512.jpg`);

/** Every photo that the worlds ask for. */
export const photoNames: readonly string[] = [
  ...new Set([...JSON.stringify(packs).match(/\w+\.jpg/g)!, ...city]),
].sort();

export interface PhotoKind {
  surface: string;
  kind: "lum" | "diff" | "nor_gl";
  sizePx: number;
}

/**
 * Reads surface, kind and size from a file's name. Normal maps are stored small whatever the name says: the program
 * rescales them.
 */
export function photoKind(file: string): PhotoKind {
  const [, surface, kind, size] = /(\w+)_(lum|diff|nor_gl)_(512|1k|2k)\.jpg$/.exec(file)!;
  return {
    surface,
    kind: kind as PhotoKind["kind"],
    sizePx: kind === "nor_gl" || size === "512" ? 512 : size === "1k" ? 1024 : 2048,
  };
}
