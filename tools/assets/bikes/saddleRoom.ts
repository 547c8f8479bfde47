import type { BikeName } from "./layout";

/**
 * Metres by which the saddle moves from its place in the catalog, along the seat tube: for the shortest and for the
 * tallest rider.
 */
export const saddleMovesM: Readonly<Record<BikeName, readonly [down: number, up: number]>> = {
  aero: [-0.19, -0.05],
  gravel: [-0.18, -0.05],
  cruiser: [0.1, 0.23],
  stadtrad: [-0.09, 0.05],
  mamachari: [0.03, 0.16],
  beach: [-0.02, 0.12],
};
