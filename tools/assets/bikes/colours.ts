import { palette } from "../../../src/world/riders/bikes/bikeGeometry";

/** What isn't painted in the rider's colour. */
export const colours = {
  ...palette, chrome: 0xD9DDE1, steel: 0x9EA4AB, black: 0x17181B, plastic: 0x2C2E33, cable: 0x101114, brown: 0x6B3F22, leather: 0x8A5A34, cream: 0xE6DBC0,
  glass: 0xF2F5F7, red: 0xB31217, amber: 0xE08A12, reflex: 0xC9CDD2,
};
