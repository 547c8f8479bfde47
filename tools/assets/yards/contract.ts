import { decorContract } from "../check/decor";
import { names } from "./recipes";

export const contract = decorContract(names, {
  triangles: (name) => [name === "na_christbaum" ? 2500 : 600, 250],
  cheapest: "nb_kiste",
});
