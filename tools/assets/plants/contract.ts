import { standingContract } from "../check/standing";
import { names } from "./recipes";

export const contract = standingContract(names, "nb_kaktus_saeule_low");
