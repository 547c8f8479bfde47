/** Colours of clothes that people wear by the river and on it. */
export const clothesColours = [
  0xc23b2e, 0x2f5fa8, 0xe8e2d0, 0x3c7d4a, 0xe0a030, 0x6b4c8a, 0x2c2c30, 0xd06a9a, 0x8fa8c0, 0xf0f0ea,
] as const;
