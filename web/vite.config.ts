import { readdirSync } from "node:fs";
import { join } from "node:path";
import { defineConfig } from "vite";

const root = import.meta.dirname;
const pages = readdirSync(root, { recursive: true, encoding: "utf8" }).filter((file) => file.endsWith(".html"));

/** The landing site, German at / and English at /en/. The program's build lies in the same folder, below app/. */
export default defineConfig({
  root,
  base: "/",
  appType: "mpa",
  publicDir: false,
  // The program's development server has its own beside it, and the two would throw each other's packages out.
  cacheDir: "../node_modules/.vite/site",
  build: { target: "es2023", outDir: "../dist/site", emptyOutDir: false, assetsDir: "bundle", rolldownOptions: { input: pages.map((page) => join(root, page)) } },
});
