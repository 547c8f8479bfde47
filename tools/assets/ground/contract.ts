import type { Contract } from "../contract";
import { tileFaults } from "../check/tile";

export const contract: Contract = {
  files: ["world/textures/grass_ground_lum_1k.jpg", "world/textures/grass_ground_nor_gl_1k.jpg"],
  cheapest: "world/textures/grass_ground_nor_gl_1k.jpg",
  faultsOf: (file) => tileFaults(file, file.includes("_nor_gl") ? { sizePx: 512, kind: "slopes" } : { sizePx: 1024, kind: "greyPhoto" }),
};
