import { Color } from "three";
import type { ThemePreset } from "../../../records";
import type { WaterKind, WaterPalette } from "../records";

export function waterLook(kind: WaterKind, { water }: Pick<ThemePreset, "water">, isCity: boolean): WaterPalette {
  if (kind === "river" && isCity)
    return {
      shallow: new Color(0x687a58),
      deep: new Color(0x36482f),
      clear: 14,
      sky: [1.1, 1.2, 1.12],
      mirror: 0.7,
      sat: 0.35,
    };
  if (kind === "sea")
    return {
      shallow: new Color(0x2fb4ad),
      deep: new Color(0x0b3f5c),
      clear: 46,
      sky: [1.35, 1.6, 1.9],
      mirror: 0.85,
      sat: 1,
    };
  if (kind === "lake")
    return {
      shallow: new Color(0x3c8a76),
      deep: new Color(0x123f48),
      clear: 26,
      sky: [1.4, 1.75, 2.1],
      mirror: 0.82,
      sat: 0.9,
    };
  return {
    shallow: new Color(water.shallow).multiplyScalar(0.7),
    deep: new Color(water.deep).multiplyScalar(0.5),
    clear: kind === "pond" ? 6 : 4,
    sky: [1.4, 1.75, 2.1],
    mirror: 0.85,
    sat: 0.85,
  };
}
