import type { TextKey } from "../../i18n/translate";
import type { KitPattern } from "../../world/riders/looks";

export const cosmeticSlots = ["jerseyPattern", "jerseyColor", "helmet", "frame"] as const;
export type CosmeticSlot = (typeof cosmeticSlots)[number];
export type ChosenCosmetics = Readonly<Partial<Record<CosmeticSlot, string>>>;

export interface CosmeticItem {
  id: string;
  slot: CosmeticSlot;
  /** The rider's level that unlocks it. */
  level: number;
  name: TextKey;
  /** 0xRRGGBB */
  color?: number;
  pattern?: KitPattern;
}

export const cosmeticSlotNames: Readonly<Record<CosmeticSlot, TextKey>> = {
  jerseyPattern: "Trikotmuster",
  jerseyColor: "Trikotfarbe",
  helmet: "Helm",
  frame: "Rahmen",
};

export const cosmeticItems: readonly CosmeticItem[] = [
  { id: "jersey-stripes", slot: "jerseyPattern", level: 3, pattern: "stripes", name: "Streifen" },
  { id: "helmet-teal", slot: "helmet", level: 5, color: 0x2dd4bf, name: "Türkis" },
  { id: "jersey-teal", slot: "jerseyColor", level: 6, color: 0x0d9b96, name: "Petrol" },
  { id: "frame-gold", slot: "frame", level: 8, color: 0xffc93a, name: "Gold" },
  { id: "jersey-blocks", slot: "jerseyPattern", level: 10, pattern: "blocks", name: "Blöcke" },
  { id: "helmet-white", slot: "helmet", level: 12, color: 0xf4f4f4, name: "Weiß" },
  { id: "jersey-violet", slot: "jerseyColor", level: 14, color: 0x6247e8, name: "Violett" },
  { id: "jersey-fade", slot: "jerseyPattern", level: 16, pattern: "fade", name: "Farbverlauf" },
  { id: "frame-night", slot: "frame", level: 20, color: 0x1b2a4a, name: "Nachtblau" },
  { id: "jersey-sash", slot: "jerseyPattern", level: 25, pattern: "sash", name: "Schärpe" },
  { id: "helmet-gold", slot: "helmet", level: 30, color: 0xffc93a, name: "Gold" },
  { id: "jersey-gold", slot: "jerseyColor", level: 40, color: 0xffc93a, name: "Gold" },
];

export const cosmeticsOfSlot = (slot: CosmeticSlot): CosmeticItem[] =>
  cosmeticItems.filter((item) => item.slot === slot);

/** Returns the item that the rider chose for a slot; null if they chose none, or if their level doesn't reach it. */
export function unlockedCosmetic(slot: CosmeticSlot, chosen: ChosenCosmetics, level: number): CosmeticItem | null {
  return cosmeticItems.find((item) => item.slot === slot && item.id === chosen[slot] && item.level <= level) ?? null;
}

/** The earned part of the rider's look, ready for `lookWithPattern`. */
export function riderLook(
  chosen: ChosenCosmetics,
  level: number,
): { colors: { jersey?: number; helmet?: number; frame?: number }; pattern: KitPattern } {
  const item = (slot: CosmeticSlot) => unlockedCosmetic(slot, chosen, level);
  const [jersey, helmet, frame] = [item("jerseyColor")?.color, item("helmet")?.color, item("frame")?.color];
  return {
    colors: {
      ...(jersey !== undefined && { jersey }),
      ...(helmet !== undefined && { helmet }),
      ...(frame !== undefined && { frame }),
    },
    pattern: item("jerseyPattern")?.pattern ?? "plain",
  };
}
