import { standingContract } from "../check/standing";
import { names } from "./recipes";

export const contract = standingContract(names, "tn_fichte_low");
