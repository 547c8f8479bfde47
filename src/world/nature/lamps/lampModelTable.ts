import type { Triple } from "../../mesh/polygons";

/**
 * Models of street lamps, with the place of the bulb in each; null where the model's own box tells it. A `lampHead` in
 * a mesh's `userData` comes first.
 */
export const lampModelTable: Readonly<Record<string, Triple | null>> = {
  street_light: null,
  street_lamp_b: null,
  lantern_post: null,
  "city-laternen": [0, 5.68, -1.4],
};
