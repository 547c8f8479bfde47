import { Color, type IUniform, Vector3, Vector4 } from "three";
import type { Circle, Crop, CropFields } from "../../records";
import { plotSeed } from "../cropLattice";

const slots = 6;

/** The stalks of crops that stand high, and metres. Whoever rides looks over all of them. */
const standing: Partial<Record<Crop["kind"], readonly [stalks: number, tallM: number]>> = {
  wheat: [0xA48A50, 0.8], corn: [0x7C9A42, 0.95], rapeseed: [0xA8A232, 0.85], green: [0x86A650, 0.4],
};

/** For more villages than any route has. */
export const villageSlots = 16;

/** How far away vines are drawn: up to there, the ground shows what lies between their rows, and beyond it the rows. Only the plants write it. */
export const uVinesTo: IUniform<number> = { value: 0 };

/** The theme's first crops, for the shader, and the villages, where nothing is sown. */
export function cropUniforms({ width, length, angle, margin, crops }: CropFields, seed: number, villages: readonly Circle[]): Record<string, IUniform> {
  const shown = crops.slice(0, slots);
  const total = shown.reduce((sum, { weight }) => sum + weight, 0);
  const radians = angle * Math.PI / 180;
  // Free slots repeat the last crop.
  const ofSlot = <T>(value: (slot: number) => T) => ({ value: Array.from({ length: slots }, (_, slot) => value(Math.min(slot, shown.length - 1))) });
  const mean = new Color(0);
  let sown = 0;
  for (const { kind, weight, soil, row, spacing } of shown) {
    if (kind === "pasture") continue;
    mean.add(new Color(soil).lerp(new Color(row), kind === "vines" ? 1 : spacing > 0 ? 0.45 : 0).multiplyScalar(weight / total));
    sown += weight / total;
  }
  return {
    uVillages: { value: Array.from({ length: villageSlots }, (_, i) => i < villages.length ? new Vector3(villages[i].x, villages[i].z, villages[i].r) : new Vector3(0, 0, -1e6)) },
    uCropMean: { value: new Vector4(mean.r, mean.g, mean.b, sown) },
    uField: { value: new Vector4(width, length, Math.cos(radians), Math.sin(radians)) },
    uVinesTo,
    uFieldMargin: { value: margin },
    uFieldSeed: { value: plotSeed(seed) },
    uCropSoil: ofSlot((slot) => new Color(shown[slot].soil)),
    uCropRow: ofSlot((slot) => new Color(shown[slot].row)),
    uCropCum: ofSlot((slot) => slot === shown.length - 1 ? 2 : shown.slice(0, slot + 1).reduce((sum, { weight }) => sum + weight, 0) / total),
    uCropStand: ofSlot((slot) => {
      const [stalks, tallM] = standing[shown[slot].kind] ?? [0, 0];
      const { r, g, b } = new Color(stalks);
      return new Vector4(r, g, b, tallM);
    }),
    uCropSpace: ofSlot((slot) => shown[slot].spacing),
    uCropAmt: ofSlot((slot) => shown[slot].kind === "pasture" ? 0 : 1),
  };
}
