import type { FieldForm } from "./fields";

const ripe = [0x7a5a22, 0xb08a3c, 0xd3b05c, 0xeed48c];
const maize = [0x2c4c1e, 0x45702a, 0x628a35, 0x86a44c];

export const fieldForms: Record<string, FieldForm> = {
  fa_field_wheat: {
    sizeM: 20,
    heightM: 0.97,
    rows: 1,
    leaves: ripe,
    laneM: 0.9,
    bodyShare: 0.8,
    tops: { colours: ripe, halfM: 0.07, lengthM: 0.3, share: 0.85 },
  },
  fa_field_rapeseed: {
    sizeM: 20,
    heightM: 1.39,
    rows: 1,
    leaves: [0x3c5a1e, 0x7a8c28, 0xc8b428, 0xf0d83c],
    laneM: 0.9,
    bodyShare: 0.76,
    tops: { colours: [0xc0a818, 0xe8d028, 0xfff068], halfM: 0.12, lengthM: 0.32, share: 0.85 },
  },
  fa_field_corn: {
    sizeM: 20,
    heightM: 2.83,
    rows: 25,
    leaves: maize,
    bodyShare: 0.8,
    tops: { colours: [0x6f6a34, 0x9a8d48, 0xc0ae6c], halfM: 0.05, lengthM: 0.45, share: 0.16 },
  },
  fa_field_lavender: {
    sizeM: 18,
    heightM: 0.68,
    rows: 12,
    dense: 0.62,
    leaves: [0x4a4a5c, 0x6c5c90, 0x8c74b8, 0xb09cd4],
    soil: [0xc8b490, 0xc8b490],
    tops: { colours: [0x5a3a8c, 0x8058b8, 0xa886dc], halfM: 0.07, lengthM: 0.3, share: 0.95 },
  },
};

export const orchardForms = {
  fa_orchard_row: {
    leaves: [0x27431a, 0x4c762c, 0x80a044, 0xb6c86c],
    fruit: { material: "frucht", colours: [0xa81f1a, 0xd8402a, 0xe8a03c], count: 14, sizeM: [0.05, 0.05] as const },
  },
  fa_orchard_row_bloom: { leaves: [0x94757a, 0xd2b2ba, 0xf0dde2, 0xfdf6f7] },
};
