import { entry } from "./catalogEntry";

export const deciduousTrees = [
  entry("tl_eiche", "tree", 12, ["hills", "farmland", "lake"], { low: true }),
  entry("tl_linde", "tree", 13, ["lake", "hills", "farmland", "vineyard"], { low: true }),
  entry("tl_buche", "tree", 14, ["hills", "alpine", "lake"], { low: true }),
  entry("tl_ahorn", "tree", 11, ["hills", "alpine", "lake", "farmland"], { low: true }),
  entry("tl_birke", "tree", 12, ["lake", "alpine", "hills", "coast"], { low: true }),
  entry("tl_kastanie", "tree", 12, ["vineyard", "lake", "farmland", "coast"], { low: true }),
  entry("tl_apfel", "tree", 5.5, ["farmland", "hills", "vineyard"], { weight: 0.7, low: true }),
  entry("tl_kirsche_bluete", "tree", 6, ["vineyard", "farmland", "hills"], { weight: 0.5, low: true }),
  entry("tl_pappel", "tree", 18, ["farmland", "lake", "vineyard", "coast"], { low: true }),
  entry("tl_weide", "tree", 10, ["lake", "farmland", "coast"], { weight: 0.6, low: true }),
  entry("tl_kopfweide", "tree", 5.5, ["farmland", "lake"], { weight: 0.5, low: true }),
  entry("tl_eiche_herbst", "tree", 12, ["hills", "farmland"], { weight: 0.4, low: true }),
  entry("tl_buche_herbst", "tree", 14, ["hills", "alpine"], { weight: 0.4, low: true }),
  entry("tl_ahorn_herbst", "tree", 11, ["hills", "alpine"], { weight: 0.4, low: true }),
  entry("tl_birke_herbst", "tree", 12, ["hills", "alpine", "lake"], { weight: 0.4, low: true }),
];
