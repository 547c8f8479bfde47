import { expect, it } from "vitest";
import { unlikeOthers } from "./unlikeOthers";

const [red, orange, blue, green] = [0xb04a36, 0xd86a50, 0x2c3e66, 0x3f6b3a];
/** Somebody who stands `x` metres along the road. */
const at = (x: number, top: number, figure: string) => ({ x, z: 0, top, figure });

it.each([
  { near: "nobody", others: [], wears: red },
  { near: "somebody in blue", others: [at(5, blue, "woman")], wears: red },
  { near: "somebody in another red", others: [at(5, orange, "woman")], wears: blue },
  { near: "somebody in red, too far away to compare", others: [at(90, red, "woman")], wears: red },
  {
    near: "all colours, green furthest away",
    others: [at(3, red, "woman"), at(6, blue, "woman"), at(-20, green, "woman")],
    wears: green,
  },
  {
    near: "their double in other clothes, beside them",
    others: [at(1, blue, "man"), at(8, orange, "woman")],
    wears: red,
  },
] as const)("with $near beside them, people find clothes that tell them apart", ({ others, wears }) => {
  expect(unlikeOthers(others, (attempt) => at(0, [red, blue, green][attempt % 3], "man")).top).toBe(wears);
});
