import { builders, fullAndLow, fullOnly, modelRecipes } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { bush } from "./bushes";
import { bushForms } from "./bushForms";
import { barrel, columns, pricklyPear } from "./cacti";
import { barrelForms, columnForms, fernForms, joshuaForms, pearForms, rosetteForms } from "./desertForms";
import { fieldForms, orchardForms } from "./fieldForms";
import { field } from "./fields";
import { mushrooms } from "./mushrooms";
import { sunflowerField } from "./sunflowerField";
import { sunflowers } from "./sunflowers";
import { tuftForms } from "./tuftForms";
import { tuft } from "./tufts";
import { tumbleweed } from "./tumbleweed";
import { orchard, vines } from "./rows";
import { fern, joshuaTree, palm, rosette } from "./rosettes";

const withLow = {
  tree_palm: palm,
  ...builders(fieldForms, field),
  fa_field_sunflower: sunflowerField,
  ...builders(bushForms.near, bush),
  ...builders(rosetteForms.near, rosette),
  ...builders(joshuaForms, joshuaTree),
  ...builders(columnForms.near, columns),
  ...builders(barrelForms.near, barrel),
  ...builders(pearForms.near, pricklyPear),
};

const plain = {
  ...builders(orchardForms, orchard),
  nb_steppenroller: tumbleweed,
  ...builders(bushForms.plain, bush),
  ...builders(rosetteForms.plain, rosette),
  ...builders(fernForms, fern),
  ...builders(tuftForms, tuft),
  pl_sunflower: sunflowers,
  pl_mushroom_red: (name: string) =>
    mushrooms(name, { heightM: 0.19, cap: [0x7c1410, 0xc42418, 0xe24a2c], hasSpots: true }),
  pl_mushroom_brown: (name: string) =>
    mushrooms(name, { heightM: 0.19, cap: [0x4a2c18, 0x85552f, 0xab7a4a], hasSpots: false }),
  ...builders(columnForms.plain, columns),
  ...builders(barrelForms.plain, barrel),
  ...builders(pearForms.plain, pricklyPear),
};

/** The single row and the vineyard block have the same simple form for the distance: a whole block. */
const vineyard = {
  ...fullOnly("fa_vine_row", (name) => vines(name, { rows: 1 }, false)),
  ...fullAndLow("fa_vineyard_block", (name, isLow) => vines(name, { rows: 6 }, isLow), "fa_vine_row_low"),
};

export const names: readonly string[] = [
  ...Object.keys(withLow),
  ...Object.keys(plain),
  "fa_vine_row",
  "fa_vineyard_block",
];

export const recipes: Recipes = { ...modelRecipes(withLow, plain), ...vineyard };
