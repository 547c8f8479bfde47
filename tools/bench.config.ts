import { defineConfig } from "vitest/config";
import { BenchReporter } from "./benchReporter.ts";

export default defineConfig({
  test: {
    include: ["{src,server,tools}/**/*.bench.ts"],
    // One after another, each in a fresh process: nothing that ran before shows in the numbers.
    fileParallelism: false,
    // These timeouts only end what hangs, however busy the machine is.
    testTimeout: 1_800_000,
    hookTimeout: 1_800_000,
    disableConsoleIntercept: true,
    reporters: [new BenchReporter()],
  },
});
