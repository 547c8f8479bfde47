import { decorContract } from "../check/decor";
import { names } from "./recipes";

export const contract = decorContract(names, { triangles: (name) => [/^(tower_stone|castle_keep)$/.test(name) ? 4000 : 1500, 250] });
