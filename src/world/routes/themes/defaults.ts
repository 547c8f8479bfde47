// What several themes have in common.
export const plainGround = { beach: 2.4, sandPhoto: 0, snowPhoto: 0, soilPhoto: 0 };

export const noFields = { hedgerow: 0, crops: 0, dunes: 0 };

export const villageColours = {
  walls: [0xF1ECE1, 0xE9DCC0, 0xF4F1EA, 0xD9C3A0, 0xE7D2C4, 0xCFD8D2],
  roofs: [0xA8482F, 0x8C3B2B, 0x5D5A5F, 0xB5643A, 0x6E4A3A],
};
