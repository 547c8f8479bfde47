import type { ThemeId } from "../../records";

/**
 * Colours of a stall's awning and goods, by the name of the model's part. The first stall keeps the model's own, and
 * sells fruit.
 */
export const stallColours: readonly Readonly<Record<string, number>>[] = [
  {},
  // A stall with bread and cheese.
  { stoff_rot: 0x2f6b4a, frucht_rot: 0xa8672c, frucht_gruen: 0xd9b25a, frucht_gelb: 0xc58a45 },
  // A stall with flowers.
  { stoff_rot: 0x2e5f8e, frucht_rot: 0xc7457f, frucht_gruen: 0x5e8a3c, frucht_gelb: 0x8a63b5 },
  // A stall with honey, candles and nuts.
  { stoff_rot: 0xc98a2b, frucht_rot: 0x8a4e22, frucht_gruen: 0xe0a83a, frucht_gelb: 0xe9d9a8 },
  // A stall with pots and bowls.
  { stoff_rot: 0x7a3f55, frucht_rot: 0x3f6d94, frucht_gruen: 0xb9b2a4, frucht_gelb: 0xa4583a },
];
const [fruit, bread, flowers, honey, pots] = stallColours.keys();

/** Three stalls of a market, none like another. Nothing green is sold in the snow. */
export const stallsOf = (theme: ThemeId): readonly number[] =>
  theme === "winter"
    ? [bread, honey, pots]
    : theme === "coast" || theme === "vineyard"
      ? [fruit, bread, flowers]
      : [honey, fruit, bread];
