import { palette } from "../../../src/world/riders/bikes/bikeGeometry";

/** Colours of all that isn't painted in the rider's own colour. */
export const colours = {
  ...palette,
  chrome: 0xd9dde1,
  steel: 0x9ea4ab,
  black: 0x17181b,
  plastic: 0x2c2e33,
  cable: 0x101114,
  brown: 0x6b3f22,
  leather: 0x8a5a34,
  cream: 0xe6dbc0,
  glass: 0xf2f5f7,
  red: 0xb31217,
  amber: 0xe08a12,
  reflex: 0xc9cdd2,
};
