import { decorContract } from "../check/decor";
import { names } from "./recipes";

export const contract = decorContract(names, { triangles: () => [2000, 250], cheapest: "nb_schubkarre" });
