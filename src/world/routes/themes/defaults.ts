// What several themes have in common.
export const plainGround = { beach: 2.4, sandPhoto: 0, snowPhoto: 0, soilPhoto: 0 };

export const noFields = { hedgerow: 0, crops: 0, dunes: 0 };

export const villageColours = {
  walls: [0xf1ece1, 0xe9dcc0, 0xf4f1ea, 0xd9c3a0, 0xe7d2c4, 0xcfd8d2],
  roofs: [0xa8482f, 0x8c3b2b, 0x5d5a5f, 0xb5643a, 0x6e4a3a],
};
