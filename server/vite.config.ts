import { defineConfig } from "vite";

/** The service as one file for Node. Packages stay outside of it. */
export default defineConfig({
  root: import.meta.dirname,
  envDir: "..",
  publicDir: false,
  build: { ssr: "main.ts", target: "node20", outDir: "../dist/server", emptyOutDir: true },
});
