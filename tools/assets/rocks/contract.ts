import { standingContract } from "../check/standing";
import { names } from "./recipes";

export const contract = standingContract(names, "rk_boulder_a_low");
