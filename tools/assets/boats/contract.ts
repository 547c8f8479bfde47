import { decorContract } from "../check/decor";
import { names } from "./recipes";

export const contract = decorContract(names, { triangles: (name) => [/pier|jetty|buoy|badeinsel|rettungsring|anker|tau|eimer|schirm|liege|sandburg/.test(name) ? 500 : 1500, 250], cheapest: "pr_rowboat" });
