import { expect, it } from "vitest";
import { isComplete } from "./packages.mjs";

const lock = { packages: { "": {}, "node_modules/three": { version: "0.187.0" }, "node_modules/@libsql/win32-x64-msvc": { version: "0.5.29", optional: true } } };

it.each<{ installed: string; packages: Record<string, { version: string }>; complete: boolean }>([
  { installed: "everything for this system", packages: { "node_modules/three": { version: "0.187.0" } }, complete: true },
  { installed: "an older version", packages: { "node_modules/three": { version: "0.186.0" } }, complete: false },
  { installed: "nothing", packages: {}, complete: false },
])("with $installed in place, the packages are complete: $complete", ({ packages, complete }) => {
  expect(isComplete({ packages }, lock)).toBe(complete);
});
