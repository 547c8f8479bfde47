import { defineConfig } from "vitest/config";
import { BenchReporter } from "./benchReporter.ts";

export default defineConfig({
  test: {
    include: ["{src,server,tools}/**/*.bench.ts"],
    // One after another, each in a fresh process: nothing that ran before shows in the numbers.
    fileParallelism: false,
    disableConsoleIntercept: true,
    reporters: [new BenchReporter()],
  },
});
