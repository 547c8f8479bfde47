import { entry } from "./catalogEntry";

/** Flowers, grasses, fences, houses and boats that fit nearly everywhere. */
export const generalProps = [
  entry("flowers_a", "flower", 0.45, ["lake", "hills", "alpine", "farmland", "vineyard"]),
  entry("grass_tall", "grass", 0.9, ["lake", "hills", "farmland", "alpine"]),
  entry("grass_wispy", "grass", 0.7, ["lake", "hills", "farmland", "vineyard", "coast"]),
  entry("tree_stump", "prop", 0.6, ["hills", "alpine", "lake", "winter"]),
  entry("fence_a", "fence", 1.1, ["hills", "alpine", "lake"]),
  entry("fence_b", "fence", 1.1, ["farmland", "hills"]),
  entry("stone_wall_low", "fence", 0.9, ["vineyard", "coast"]),
  entry("windmill_a", "windmill", 13, ["farmland", "hills"]),
  entry("house_a", "farmhouse", 6, ["alpine", "hills", "winter"]),
  entry("house_b", "house", 7, ["hills", "farmland", "lake"]),
  entry("house_c", "house", 8, ["hills", "farmland", "lake"]),
  entry("silo_house", "barn", 9, ["farmland"]),
  entry("sailboat", "boat", 5, ["lake", "coast"]),
];
