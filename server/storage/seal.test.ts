import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { openSeal } from "./seal";

it("makes its key where there is none, also after a power cut that left an empty file, and replaces no other", () => {
  const folder = mkdtempSync(join(tmpdir(), "seal-"));
  onTestFinished(() => {
    rmSync(folder, { recursive: true });
  });
  const file = join(folder, "tarnwell.key");
  for (const leave of [
    () => {},
    () => {
      writeFileSync(file, "");
    },
  ]) {
    leave();
    const seal = openSeal(file);
    const sealed = seal.close("token", "Ada");
    // A nonce that is used twice would give both texts away.
    expect(seal.close("token", "Ada")).not.toEqual(sealed);
    expect([openSeal(file).open(sealed, "Ada"), openSeal(file).open(sealed, "Ben")]).toEqual(["token", undefined]);
  }
  writeFileSync(file, "half a key");
  expect(() => openSeal(file)).toThrow(/has to hold a key/);
});
