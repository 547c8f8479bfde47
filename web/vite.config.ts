import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { defineConfig, type Plugin } from "vite";

const root = import.meta.dirname;
const pages = readdirSync(root, { recursive: true, encoding: "utf8" }).filter((file) => file.endsWith(".html"));
const assets = join(root, "../assets");
/**
 * The site's films, among which its script chooses by the window's size, and the picture that stands for one until it
 * plays.
 */
const films = readdirSync(join(assets, "site")).filter((file) => /\.mp4$|^film\./.test(file));
/** Assets that keep their names, since the pages' script or somebody outside of the site asks for them. */
const namedFiles = [
  "icons/icon-192.png",
  "icons/icon-512.png",
  "icons/icon-maskable-512.png",
  "site/share.jpg",
  ...films.map((file) => `site/${file}`),
];

/** The landing site, German at / and English at /en/. The program's build lies in the same folder, below app/. */
export default defineConfig({
  root,
  base: "/",
  appType: "mpa",
  plugins: [namedAssets(), questionData()],
  // The program's development server has a cache of its own: with a common one, the two would throw each other's
  // packages out.
  cacheDir: "../node_modules/.vite/site",
  build: {
    target: "es2023",
    outDir: "../dist/site",
    emptyOutDir: false,
    assetsDir: "bundle",
    rolldownOptions: { input: pages.map((page) => join(root, page)), checks: { bundlerTimings: false } },
  },
});

function namedAssets(): Plugin {
  return {
    name: "named-assets",
    apply: "build",
    generateBundle() {
      for (const name of namedFiles)
        this.emitFile({ type: "asset", fileName: `assets/${name}`, source: readFileSync(join(assets, name)) });
    },
  };
}

/** Adds the page's questions and answers once more as data for search engines. */
function questionData(): Plugin {
  const entry = /<summary>(.*?)<\/summary><p>(.*?)<\/p>/g;
  return {
    name: "question-data",
    transformIndexHtml(page) {
      const mainEntity = [...page.matchAll(entry)].map(([, name, text]) => ({
        "@type": "Question",
        name,
        acceptedAnswer: { "@type": "Answer", text },
      }));
      if (mainEntity.length === 0) return;
      const children = JSON.stringify({ "@context": "https://schema.org", "@type": "FAQPage", mainEntity });
      return [{ tag: "script", attrs: { type: "application/ld+json" }, children, injectTo: "head" }];
    },
  };
}
