import { decorContract } from "../check/decor";
import { names } from "./recipes";

export const contract = decorContract(names, { triangles: (name) => [/fountain|well|brunnen|market/.test(name) ? 1200 : 400, 250] });
