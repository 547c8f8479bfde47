import { standingContract } from "../check/standing";

export const contract = standingContract(["tn_fichte"], "tn_fichte_low");
