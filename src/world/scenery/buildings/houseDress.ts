import type { ThemeId } from "../../records";

/** How houses look in one region, so that riders know by them where they are. */
export interface HouseDress {
  /** Colours of shutters and doors: each house has one of each list. */
  shutters: readonly number[];
  doors: readonly number[];
  /**
   * Boards, bricks or stone instead of plaster: on the ground floor, above it, or on the whole house. `share` is that
   * of the houses that have them.
   */
  cladding?: {
    from: "ground" | "floor";
    to: "floor" | "ridge";
    colours: readonly number[];
    share: number;
    /** Whether its boards are level, each lying on the one below. */
    isLevel?: boolean;
    /** Whether a clad ground floor is of bricks instead of stone. */
    isBrick?: boolean;
  };
  /** Colour of the timber that shows in the plaster. */
  beams?: number;
  /** Colour of the boards or stones at a house's corners. */
  corners?: number;
  /** Colour of a balcony along the front, below the gable. */
  balcony?: number;
  /** Colour of the stone, plaster or boards around windows. */
  surround: number;
  /** Each house has one of these around its windows and at its corners, in place of the region's usual colours. */
  accents?: readonly number[];
  /** Share of the houses wide enough for it that have windows in their roof. */
  dormers?: number;
  /**
   * Roofs of houses that were added along a village's street, where no map says how houses look. `pitch`: height of the
   * roof, divided by half the house's width. `tiles`: colours.
   */
  street?: { pitch: number; tiles: readonly number[] };
  /** Roofs of corrugated iron, on all houses of the region but those of clay: nothing there is steep and heavy. */
  iron?: { pitch: number; tiles: readonly number[] };
  /** Share of houses of clay, with flat roofs. */
  adobe?: number;
  /**
   * Shares of houses: with gables that lean back at the top, with a wing at their side, and with a roof on posts before
   * the door.
   */
  hips?: number;
  wings?: number;
  porches?: number;
  /** Colour of the snow on all roofs. */
  snow?: number;
}

export const houseDresses: Readonly<Record<ThemeId, HouseDress>> = {
  // Red and ochre boards with white corners, as beside northern lakes.
  lake: {
    surround: 0xf3f0e8,
    dormers: 0.3,
    wings: 0.4,
    porches: 0.5,
    shutters: [0xefe9dc],
    doors: [0x3e5f73, 0xefe9dc, 0x54705a],
    corners: 0xf3f0e8,
    cladding: {
      from: "ground",
      to: "ridge",
      colours: [0x96392b, 0x96392b, 0x96392b, 0xc79a4b, 0x8fa3a8, 0xd9d2bc],
      share: 0.8,
    },
  },
  hills: {
    surround: 0xb9a284,
    dormers: 0.5,
    hips: 0.45,
    wings: 0.3,
    shutters: [0x7a3b2c, 0x3d5b46],
    doors: [0x5a3b28, 0x3d5b46],
    beams: 0x4a3224,
  },
  // Stone or plaster below, dark larch above.
  alpine: {
    surround: 0xede6d8,
    hips: 0.35,
    shutters: [0x3d6b4f, 0x8c2f28],
    doors: [0x5c3c26],
    balcony: 0x5a3a24,
    cladding: { from: "floor", to: "ridge", colours: [0x6e4729, 0x5c3a22, 0x7d5433], share: 1 },
  },
  // White, with one strong colour or sandstone around doors and windows: none of these walls' colours comes with
  // shutters, and without either, they would be bare.
  coast: {
    surround: 0xf4f4f0,
    accents: [0xf4f4f0, 0xc2ac86, 0x6690a8, 0xd6b57c, 0xb7a68a, 0x8faab2],
    dormers: 0.4,
    wings: 0.45,
    porches: 0.35,
    street: { pitch: 0.52, tiles: [0xf89a6c, 0xe88e62, 0xffac80] },
    shutters: [0x2e6e9e, 0x3b8fa3, 0x28527a],
    doors: [0x2e6e9e, 0xc9483a, 0xe0b23c, 0x3b8fa3],
    corners: 0xdce3e6,
    cladding: { from: "ground", to: "floor", colours: [0xbdbbb6, 0xacaaa5], share: 0.3 },
  },
  // Grey stone beside ochre plaster: stone of a warm colour would turn as orange as the walls in the low sun.
  vineyard: {
    surround: 0xe4e2dc,
    dormers: 0.4,
    hips: 0.25,
    wings: 0.4,
    shutters: [0x7d93a6, 0x6f8a72, 0x8e7fa0],
    doors: [0x6f8a72, 0x7a4b32],
    corners: 0xe4e2dc,
    cladding: { from: "ground", to: "floor", colours: [0xaca89e, 0x9c9991, 0xbbb6aa], share: 0.6 },
  },
  // Clay in the colour of the rocks below flat roofs, or boards that the sun has bleached, with a veranda.
  canyon: {
    surround: 0x7a5238,
    porches: 0.8,
    corners: 0xe6dcc8,
    adobe: 0.6,
    iron: { pitch: 0.46, tiles: [0xe4dccb, 0xd8a27e, 0xcfcbc0] },
    shutters: [0x2f8c8a, 0x3f7f9e],
    doors: [0x2f8c8a, 0x2f8c8a, 0x7a3e26],
    cladding: {
      from: "ground",
      to: "ridge",
      colours: [0xe2d6be, 0xa98563, 0xa9b3a2, 0xc4a982],
      share: 1,
      isLevel: true,
    },
  },
  winter: {
    surround: 0xf1eee6,
    porches: 0.6,
    shutters: [0xe8e4da],
    doors: [0xd9b45a, 0x3f6b5a, 0xe8e4da],
    corners: 0xf1eee6,
    balcony: 0x4e3524,
    snow: 0xf2f5f8,
    cladding: { from: "ground", to: "ridge", colours: [0x8f3b2c, 0x9a3e2e, 0x7a4b32, 0x6b4a36, 0xb98a4a], share: 1 },
  },
  farmland: {
    surround: 0xe6ddcb,
    dormers: 0.35,
    hips: 0.35,
    wings: 0.3,
    porches: 0.35,
    shutters: [0x2f5b45, 0xf0ece2],
    doors: [0x2f5b45, 0x7a2f28],
    cladding: { from: "ground", to: "floor", colours: [0xa5745a, 0x97654c, 0xb08468], share: 0.75, isBrick: true },
  },
};
