import type { CrowdScene } from "./records";

/** One of the figures that pass by. */
export interface PedestrianStyle {
  id: string;
  /** Name of the model. */
  file: string;
  kind: "f" | "m";
  /** Wears an outer layer. */
  coat: boolean;
  heightM: number;
  /** Lightness of the model's own skin, 0 to 1. */
  skinL: number;
  /** Parts that always keep the model's colour. */
  keep: readonly TintSlot[];
  scenes: readonly CrowdScene[];
}

/** What part of somebody a colour belongs to. Nothing else is tinted. */
export const tintSlots = { none: 0, top: 1, coat: 2, bottom: 3, skin: 4, hair: 5 } as const;
export type TintSlot = (typeof tintSlots)[keyof typeof tintSlots];
const { top, coat, bottom, skin, hair } = tintSlots;

const style = (
  id: string,
  kind: "f" | "m",
  hasCoat: boolean,
  heightM: number,
  skinL: number,
  scenes: readonly CrowdScene[],
  ...keep: readonly TintSlot[]
): PedestrianStyle => ({ id, file: `hu_${id}`, kind, coat: hasCoat, heightM, skinL, keep, scenes });

/** All figures. Their order counts: members may name them by number. */
export const pedestrianStyles: readonly PedestrianStyle[] = [
  style("woman_jacket", "f", true, 1.69, 0.78, ["city", "country", "cold"]),
  style("woman_casual", "f", false, 1.72, 0.33, ["city", "country", "summer"]),
  style("man_suit", "m", true, 1.83, 0.78, ["city"], coat, bottom),
  style("man_sleeves", "m", false, 1.77, 0.68, ["city", "country", "summer"]),
  style("woman_blouse", "f", false, 1.66, 0.78, ["city"]),
  style("woman_senior", "f", false, 1.59, 0.68, ["city", "country", "summer"], hair),
  style("man_shirt", "m", false, 1.87, 0.33, ["city", "country", "summer"]),
  style("man_senior", "m", true, 1.76, 0.78, ["city", "country", "cold"], hair),
  style("man_jacket", "m", true, 1.82, 0.72, ["city", "country", "cold"]),
];

/** Slots by words in a material's name. The first match counts. */
const slotNames: readonly [RegExp, TintSlot][] = [
  [/skin/, skin],
  [/hair/, hair],
  [/jacket|coat|suit/, coat],
  [/shirt|dress|sweater|hoodie|top/, top],
  [/pant|trouser|jean|skirt/, bottom],
];

export function tintSlotOf(materialName: string): TintSlot {
  const name = materialName.toLowerCase();
  return slotNames.find(([words]) => words.test(name))?.[1] ?? tintSlots.none;
}
