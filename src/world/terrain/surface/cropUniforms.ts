import { Color, type IUniform, Vector3, Vector4 } from "three";
import { luminance } from "../../../core/colour";
import type { Circle, Crop, CropFields } from "../../records";
import { plotSeed } from "../cropLattice";
import { standingCrops } from "../standingCrops";

const slots = 6;

/** Linear colour of straw with a luminance of 1. */
const straw = [1.05, 0.97, 0.74] as const;

/** Number of villages that the shader has room for. No route has more. */
export const villageSlots = 16;

/**
 * Distance up to which vines are drawn as plants. Nearer ground shows what lies between their rows, further ground the
 * rows themselves. Set by the vegetation only.
 */
export const uVinesTo: IUniform<number> = { value: 0 };

/** Colours of a crop's soil and rows. Ripe grain has lost some of its colour to the sun. */
export function cropColours({ kind, soil, row }: Crop): [soil: Color, row: Color] {
  const faded = standingCrops[kind]?.faded ?? 0;
  const inSun = (hex: number) => {
    const colour = new Color(hex);
    const light = luminance([colour.r, colour.g, colour.b]);
    return colour.lerp(new Color(straw[0] * light, straw[1] * light, straw[2] * light), faded);
  };
  return [inSun(soil), inSun(row)];
}

/** Uniforms for the theme's first crops, and for the villages, where nothing is sown. */
export function cropUniforms(
  { width, length, angle, margin, crops }: CropFields,
  seed: number,
  villages: readonly Circle[],
): Record<string, IUniform> {
  const shown = crops.slice(0, slots);
  const total = shown.reduce((sum, { weight }) => sum + weight, 0);
  const radians = (angle * Math.PI) / 180;
  // Free slots repeat the last crop.
  const ofSlot = <T>(value: (slot: number) => T) => ({
    value: Array.from({ length: slots }, (_, slot) => value(Math.min(slot, shown.length - 1))),
  });
  const mean = new Color(0);
  let sown = 0;
  const colours = shown.map(cropColours);
  for (const [slot, { kind, weight, spacing }] of shown.entries()) {
    if (kind === "pasture") continue;
    const [soil, row] = colours[slot];
    mean.add(
      soil
        .clone()
        .lerp(row, kind === "vines" ? 1 : spacing > 0 ? 0.45 : 0)
        .multiplyScalar(weight / total),
    );
    sown += weight / total;
  }
  return {
    uVillages: {
      value: Array.from({ length: villageSlots }, (_, i) =>
        i < villages.length ? new Vector3(villages[i].x, villages[i].z, villages[i].r) : new Vector3(0, 0, -1e6),
      ),
    },
    uCropMean: { value: new Vector4(mean.r, mean.g, mean.b, sown) },
    uField: { value: new Vector4(width, length, Math.cos(radians), Math.sin(radians)) },
    uVinesTo,
    uFieldMargin: { value: margin },
    uFieldSeed: { value: plotSeed(seed) },
    uCropSoil: ofSlot((slot) => colours[slot][0]),
    uCropRow: ofSlot((slot) => colours[slot][1]),
    uCropCum: ofSlot((slot) =>
      slot === shown.length - 1 ? 2 : shown.slice(0, slot + 1).reduce((sum, { weight }) => sum + weight, 0) / total,
    ),
    uCropStand: ofSlot((slot) => {
      const { stalks, tallM } = standingCrops[shown[slot].kind] ?? { stalks: 0, tallM: 0 };
      const { r, g, b } = new Color(stalks);
      return new Vector4(r, g, b, tallM);
    }),
    uCropSpace: ofSlot((slot) => shown[slot].spacing),
    uCropAmt: ofSlot((slot) => (shown[slot].kind === "pasture" ? 0 : 1)),
  };
}
