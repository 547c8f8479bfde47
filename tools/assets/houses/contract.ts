import { decorContract } from "../check/decor";
import { names } from "./recipes";

/** Whether a building is simple and needs fewer triangles: barns, huts, and what has open sides. */
const isPlain = (name: string) =>
  /scheune|stall|barn|silo_house|coop|^fa_|^pr_|^na_|nb_(heu|huetten|unter|fischer|huehner|strand)/.test(name);

export const contract = decorContract(names, {
  triangles: (name) => [isPlain(name) ? 2000 : 4000, 400],
  cheapest: "hs_fachwerk_giebel_low",
});
