import { gzipSync } from "node:zlib";
import { build, normalizePath, type Rolldown } from "vite";
import { expect, it } from "vitest";

it("the landing page can load the client alone: 8 kB and nothing of the program but events", async () => {
  const folder = normalizePath(import.meta.dirname);
  const built = (await build({
    configFile: false,
    logLevel: "silent",
    build: {
      write: false,
      rolldownOptions: {
        input: [`${folder}/accountClient.ts`, `${folder}/inputRules.ts`],
        preserveEntrySignatures: "strict",
      },
    },
  })) as Rolldown.RolldownOutput;
  const chunks = built.output.filter((file) => file.type === "chunk");
  expect(chunks.flatMap(({ moduleIds }) => moduleIds).filter((file) => !file.startsWith(folder))).toEqual([
    expect.stringMatching(/src\/core\/emitter\.ts$/),
  ]);
  const size = chunks.reduce((sum, { code }) => sum + gzipSync(code).length, 0);
  expect(size).toBeLessThanOrEqual(8000);
});
