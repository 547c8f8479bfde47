import { decorContract } from "../check/decor";
import { names } from "./recipes";

export const contract = decorContract(names, {
  triangles: (name) => [name === "pr_fence_wattle" ? 200 : 150, 250],
  cheapest: "pr_fence_wire",
});
