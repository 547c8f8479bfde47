import type { Tier } from "./tiers";

export const isSoftwareRenderer = (renderer: string): boolean =>
  /swiftshader|llvmpipe|softpipe|software|basic render|mesa offscreen/i.test(renderer);

/** Tiers by the chip's name; the first pattern that fits decides. A function gets the number in the name. */
const names: readonly (readonly [pattern: RegExp, tier: Tier | ((number: number) => Tier)])[] = [
  [/adreno\D+(\d{3})/i, (n) => (n < 530 ? "low" : n < 630 ? "medium" : "high")],
  [/mali-[4t]\d/i, "low"],
  [/mali-g(\d+)/i, (n) => (n >= 100 ? "high" : n <= 52 ? "low" : n <= 76 ? "medium" : "high")],
  [/immortalis|xclipse/i, "high"],
  [/powervr|img bxm|vivante|videocore/i, "low"],
  [/apple m\d.*(pro|max|ultra)/i, "ultra"],
  [/apple/i, "high"],
  [/geforce rtx|quadro rtx|rtx a\d|radeon rx ?[5-9]\d{3}|arc\(tm\) a|arc a\d/i, "ultra"],
  [/geforce gtx|radeon rx ?\d{3}\b|radeon pro|quadro|iris|intel.*xe|radeon [78]\d0m/i, "high"],
  [/geforce mx|intel|radeon|vega|geforce/i, "medium"],
];

/** Finds the tier that a graphics chip of this name is good for; undefined for an unknown one. */
export function gpuTierFromName(renderer: string): Tier | undefined {
  if (isSoftwareRenderer(renderer)) return "low";
  for (const [pattern, tier] of names) {
    const found = pattern.exec(renderer);
    if (found) return typeof tier === "string" ? tier : tier(Number(found[1]));
  }
  return undefined;
}

/**
 * Returns a chip's name as people know it: "NVIDIA GeForce RTX 3060" for "ANGLE (NVIDIA, NVIDIA GeForce RTX 3060
 * (0x2504) Direct3D11 vs_5_0, D3D11)".
 */
export function cleanRendererName(renderer: string): string {
  const inside = /^ANGLE \((.*)\)$/.exec(renderer.trim())?.[1];
  const parts = inside?.split(", ");
  const chip = !parts ? renderer.trim() : parts.length >= 3 ? parts.slice(1, -1).join(", ") : parts[0];
  const name = chip
    .replace(/\s*\(0x[\da-f]+\)/gi, "")
    .replace(/ (Direct3D|OpenGL|Vulkan|Metal).*$/, "")
    .replace(/\((R|TM)\)/gi, "")
    .replace(/\s+/g, " ")
    .trim();
  return name.length > 60 ? `${name.slice(0, 57)}...` : name;
}
