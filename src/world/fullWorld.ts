import { loadFigures } from "./riders/figure/figures";
import { emptyWorld, type WorldProviders } from "./view/providers";

/** Everything that stands in a world, for rides, tests, benches and pictures alike. */
export const fullWorld: WorldProviders = {
  ...emptyWorld,
  loadFigures,
};
