import { afterAll, expect, it } from "vitest";
import { ShaderCheck } from "../../../../tests/tools/shaderCheck";
import { createLamps } from "./createLamps";

const check = new ShaderCheck();
afterAll(() => check.dispose());

it("compiles all that shines", () => {
  const kit = createLamps({ groundAt: () => 0 });
  expect(check.faults(() => [kit.group!])).toEqual([]);
  kit.dispose();
});
