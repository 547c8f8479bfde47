import type { ThemeId } from "../../records";

/** By what a friend knows where a house stands. */
export interface HouseDress {
  /** Each house has one colour of each list. */
  shutters: readonly number[];
  doors: readonly number[];
  /** Boards, bricks or stone instead of plaster: up to the first floor, or from there to the ridge. Not all houses have them. */
  cladding?: { from: "ground" | "floor"; to: "floor" | "ridge"; colours: readonly number[]; share: number; /** Its boards lie on each other. */ isLevel?: boolean; /** What covers a ground floor is stone otherwise. */ isBrick?: boolean };
  /** Timber that shows in the plaster. */
  beams?: number;
  /** Boards or stones at its corners. */
  corners?: number;
  /** Along the front, below the gable. */
  balcony?: number;
  /** Stone, plaster or boards around windows. */
  surround: number;
  /** Each house has one of these around its windows and at its corners, in place of the region's usual colours. */
  accents?: readonly number[];
  /** How many of the houses that are wide enough have windows in their roof. */
  dormers?: number;
  /** Along a village's street, where no map says how houses look: the height of a roof for half its width, and its tiles. */
  street?: { pitch: number; tiles: readonly number[] };
  /** Of corrugated iron, on all its houses: nothing that is steep and heavy. */
  iron?: { pitch: number; tiles: readonly number[] };
  /** How many houses are of clay, with flat roofs. */
  adobe?: number;
  /** How many houses have gables that lean back at the top, a wing at their side, or a roof on posts before the door. */
  hips?: number;
  wings?: number;
  porches?: number;
  /** Lies on all roofs. */
  snow?: number;
}

export const houseDresses: Readonly<Record<ThemeId, HouseDress>> = {
  // Red and ochre boards with white corners, as beside northern lakes.
  lake: {
    surround: 0xF3F0E8, dormers: 0.3, wings: 0.4, porches: 0.5, shutters: [0xEFE9DC], doors: [0x3E5F73, 0xEFE9DC, 0x54705A], corners: 0xF3F0E8,
    cladding: { from: "ground", to: "ridge", colours: [0x96392B, 0x96392B, 0x96392B, 0xC79A4B, 0x8FA3A8, 0xD9D2BC], share: 0.8 },
  },
  hills: { surround: 0xB9A284, dormers: 0.5, hips: 0.45, wings: 0.3, shutters: [0x7A3B2C, 0x3D5B46], doors: [0x5A3B28, 0x3D5B46], beams: 0x4A3224 },
  // Stone or plaster below, dark larch above.
  alpine: { surround: 0xEDE6D8, hips: 0.35, shutters: [0x3D6B4F, 0x8C2F28], doors: [0x5C3C26], balcony: 0x5A3A24, cladding: { from: "floor", to: "ridge", colours: [0x6E4729, 0x5C3A22, 0x7D5433], share: 1 } },
  // White, with one strong colour or sandstone around all that is open: its walls would be bare, as none of them goes with shutters.
  coast: {
    surround: 0xF4F4F0, accents: [0xF4F4F0, 0xC2AC86, 0x6690A8, 0xD6B57C, 0xB7A68A, 0x8FAAB2], dormers: 0.4, wings: 0.45, porches: 0.35, street: { pitch: 0.52, tiles: [0xF89A6C, 0xE88E62, 0xFFAC80] },
    shutters: [0x2E6E9E, 0x3B8FA3, 0x28527A], doors: [0x2E6E9E, 0xC9483A, 0xE0B23C, 0x3B8FA3], corners: 0xDCE3E6,
    cladding: { from: "ground", to: "floor", colours: [0xBDBBB6, 0xACAAA5], share: 0.3 },
  },
  // Grey stone beside ochre plaster: what is warm itself turns as orange as the walls in the low sun.
  vineyard: {
    surround: 0xE4E2DC, dormers: 0.4, hips: 0.25, wings: 0.4, shutters: [0x7D93A6, 0x6F8A72, 0x8E7FA0], doors: [0x6F8A72, 0x7A4B32], corners: 0xE4E2DC,
    cladding: { from: "ground", to: "floor", colours: [0xACA89E, 0x9C9991, 0xBBB6AA], share: 0.6 },
  },
  // Clay in the colour of the rocks below flat roofs, or boards that the sun has bleached, with a veranda.
  canyon: {
    surround: 0x7A5238, porches: 0.8, corners: 0xE6DCC8, adobe: 0.6, iron: { pitch: 0.46, tiles: [0xE4DCCB, 0xD8A27E, 0xCFCBC0] }, shutters: [0x2F8C8A, 0x3F7F9E], doors: [0x2F8C8A, 0x2F8C8A, 0x7A3E26],
    cladding: { from: "ground", to: "ridge", colours: [0xE2D6BE, 0xA98563, 0xA9B3A2, 0xC4A982], share: 1, isLevel: true },
  },
  winter: {
    surround: 0xF1EEE6, porches: 0.6, shutters: [0xE8E4DA], doors: [0xD9B45A, 0x3F6B5A, 0xE8E4DA], corners: 0xF1EEE6, balcony: 0x4E3524, snow: 0xF2F5F8,
    cladding: { from: "ground", to: "ridge", colours: [0x8F3B2C, 0x9A3E2E, 0x7A4B32, 0x6B4A36, 0xB98A4A], share: 1 },
  },
  farmland: {
    surround: 0xE6DDCB, dormers: 0.35, hips: 0.35, wings: 0.3, porches: 0.35, shutters: [0x2F5B45, 0xF0ECE2], doors: [0x2F5B45, 0x7A2F28],
    cladding: { from: "ground", to: "floor", colours: [0xA5745A, 0x97654C, 0xB08468], share: 0.75, isBrick: true },
  },
};
