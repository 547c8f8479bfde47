import type { Contract } from "../contract";
import { tileFaults } from "../check/tile";
import { photoKind, photoNames } from "./files";
import { surfaces } from "./surfaces";

export const contract: Contract = {
  files: photoNames.map((name) => `world/textures/${name}`),
  cheapest: "world/textures/ko_schiefer_lum_512.jpg",
  faultsOf: (file) => {
    const { surface, kind, sizePx } = photoKind(file);
    const { isFromAir, isShuffled } = surfaces[surface];
    return tileFaults(file, {
      sizePx,
      kind: kind === "nor_gl" ? "slopes" : kind === "lum" ? "greyPhoto" : "photo",
      mayDiffer: isFromAir || isShuffled,
    });
  },
};
