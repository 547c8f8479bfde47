import type { ThemeId } from "../../records";

/** What a stall sells below which awning: colours by the name of the model's part. Stalls without any sell fruit, as the model does. */
export const stallColours: readonly Readonly<Record<string, number>>[] = [
  {},
  // A stall with bread and cheese.
  { stoff_rot: 0x2F6B4A, frucht_rot: 0xA8672C, frucht_gruen: 0xD9B25A, frucht_gelb: 0xC58A45 },
  // A stall with flowers.
  { stoff_rot: 0x2E5F8E, frucht_rot: 0xC7457F, frucht_gruen: 0x5E8A3C, frucht_gelb: 0x8A63B5 },
  // A stall with honey, candles and nuts.
  { stoff_rot: 0xC98A2B, frucht_rot: 0x8A4E22, frucht_gruen: 0xE0A83A, frucht_gelb: 0xE9D9A8 },
  // A stall with pots and bowls.
  { stoff_rot: 0x7A3F55, frucht_rot: 0x3F6D94, frucht_gruen: 0xB9B2A4, frucht_gelb: 0xA4583A },
];
const [fruit, bread, flowers, honey, pots] = stallColours.keys();

/** Three stalls of a market, none like another. Nothing green is sold in the snow. */
export const stallsOf = (theme: ThemeId): readonly number[] => theme === "winter" ? [bread, honey, pots] : theme === "coast" || theme === "vineyard" ? [fruit, bread, flowers] : [honey, fruit, bread];
