/** Colours are 0xRRGGBB. */
export interface RiderLook {
  jersey: number;
  accent: number;
  shorts: number;
  skin: number;
  helmet: number;
  /** Frame of the bike. */
  frame: number;
  shoes: number;
}

export const kitPatterns = ["plain", "stripes", "blocks", "fade", "sash"] as const;
export type KitPattern = (typeof kitPatterns)[number];

const look = (
  jersey: number,
  accent: number,
  shorts: number,
  skin: number,
  helmet: number,
  frame: number,
  shoes: number,
): RiderLook => ({ jersey, accent, shorts, skin, helmet, frame, shoes });

export const defaultLook = look(0x1d2733, 0xff5a2e, 0x14161a, 0xd9a582, 0xff5a2e, 0xff5a2e, 0xf2f2f2);

export const botLooks: readonly RiderLook[] = [
  look(0x2f6fd6, 0xffffff, 0x1b2333, 0xc68b67, 0xf4f4f4, 0x2b2e33, 0x222222),
  look(0xf2c230, 0x1b1b1b, 0x1b1b1b, 0xe8b996, 0x1b1b1b, 0xd8dade, 0xf2f2f2),
  look(0x7c4bc9, 0x2dd4bf, 0x1a1426, 0x8d5a3f, 0x2dd4bf, 0x1f2226, 0x2dd4bf),
  look(0x2e9e6a, 0xf4f4f4, 0x15211b, 0xf0c3a1, 0xf4f4f4, 0x8b939c, 0x222222),
];

/** What the computer rider number `i` wears. */
export const companionLook = (i: number): RiderLook => botLooks[i % botLooks.length];

export const oncomingLooks: readonly RiderLook[] = [
  look(0xff8a5c, 0xffffff, 0x1b2a4a, 0xd9a582, 0xffffff, 0x2b2f36, 0xf4f4f4),
  look(0x2dd4bf, 0x1b2a4a, 0x1b2a4a, 0xc68b67, 0x1b2a4a, 0xd9dde2, 0x1b1b1b),
  look(0x1b2a4a, 0xffc36b, 0x14161a, 0x8d5a3f, 0xffc36b, 0x1b2a4a, 0xf2f2f2),
  look(0xf4f4f2, 0xff5a2e, 0x2b2f36, 0xf0c3a1, 0xff8a5c, 0xf4f4f2, 0xf4f4f2),
  look(0xffc36b, 0x2b2f36, 0x2b2f36, 0xe8b996, 0xf4f4f4, 0x6b7280, 0x2b2f36),
  look(0x6b7280, 0x2dd4bf, 0x1f2226, 0x6b4430, 0x2b2f36, 0x2dd4bf, 0x1f2226),
  look(0xd8cbb0, 0x1b2a4a, 0x3a3f47, 0xd8a07a, 0x1b2a4a, 0x8a6f4e, 0x3a3f47),
];

/** Patterns of the rider's own looks. A look that isn't in here is somebody else's, even a copy of an own one. */
const ownPatterns = new WeakMap<RiderLook, KitPattern>([[defaultLook, "plain"]]);

export function lookWithPattern(colours: Partial<RiderLook>, pattern: KitPattern): RiderLook {
  const own = { ...defaultLook, ...colours };
  ownPatterns.set(own, pattern);
  return own;
}

export const ownPattern = (of: RiderLook): KitPattern | undefined => ownPatterns.get(of);

/** Stands for the name of somebody who has none. */
export function lookKey({ jersey, helmet, skin }: RiderLook): string {
  return [jersey, helmet, skin].map((colour) => colour.toString(16)).join("-");
}
