import { appendFile, cp, readdir, readFile } from "node:fs/promises";
import { join, resolve } from "node:path";
import react from "@vitejs/plugin-react";
import { defineConfig, type Plugin } from "vite";
import { pictureCopies } from "./tools/pictureCopies.ts";

const root = import.meta.dirname;

/**
 * What others have made and no package brings with its licence: the typeface, the decoder that three.js has inside, and
 * the instruments that play our music.
 */
const otherLicences = {
  "Archivo (OFL-1.1)": "src/ui/styles/archivo/LICENSE",
  "meshoptimizer (MIT)": "node_modules/meshoptimizer/LICENSE.md",
  "recorded instruments (MIT)": "assets/audio/LICENSE.txt",
};
const licenceFile = "licences.txt";

/**
 * The program: on the web it lives below /app/; the desktop program and the Android app (`--mode host`) serve it from
 * their root.
 */
export default defineConfig(({ mode }) => ({
  root,
  base: mode === "host" ? "/" : "/app/",
  // A missing file is a 404, never the start page.
  appType: "mpa",
  publicDir: false,
  // Settings that the program itself may know; Strava's secret stays with the service.
  envPrefix: ["VITE_", "TARNWELL_STRAVA_ID", "TARNWELL_STRAVA_URL"],
  plugins: [react(), pictureCopies(), ownNameAssets(["assets/world", "assets/audio"]), moreLicences(), firstPicture()],
  build: {
    target: "es2023",
    outDir: mode === "host" ? "dist/host" : "dist/site/app",
    emptyOutDir: true,
    assetsDir: "bundle",
    license: { fileName: licenceFile },
    // The 3D world is one large file, which comes after the first screens. Tests watch over how much those fetch.
    chunkSizeWarningLimit: 3000,
    // Pictures take their time, which isn't worth a warning.
    rolldownOptions: { checks: { bundlerTimings: false } },
  },
}));

/** Files that the program asks for by name while it runs keep that name; all others are bundled. */
function ownNameAssets(folders: string[]): Plugin {
  let outDir = "";
  return {
    name: "own-name-assets",
    apply: "build",
    configResolved: (config) => {
      outDir = resolve(config.root, config.build.outDir);
    },
    async writeBundle() {
      await Promise.all(
        folders.map((folder) =>
          cp(join(root, folder), join(outDir, folder), { recursive: true, force: true }).catch(
            (error: NodeJS.ErrnoException) => {
              if (error.code !== "ENOENT") throw error;
            },
          ),
        ),
      );
    },
  };
}

/**
 * A build lists the packages that it has bundled. `npm run dev` bundles nothing, so there it is all that the program
 * may load.
 */
function moreLicences(): Plugin {
  const read = (file: string) => readFile(join(root, file), "utf8");
  const section = async (name: string, file: string) => `\n## ${name}\n\n${(await read(file)).trim()}\n`;
  const others = () => Promise.all(Object.entries(otherLicences).map(([name, file]) => section(name, file)));
  const packages = async () => {
    const lock = JSON.parse(await read("package-lock.json")) as {
      packages: Record<string, { version: string; license: string; dev?: true; optional?: true }>;
    };
    return Promise.all(
      Object.entries(lock.packages)
        .filter(([path, { dev, optional }]) => path !== "" && !dev && !optional)
        .map(async ([path, { version, license }]) => {
          const file = (await readdir(join(root, path))).find((name) => /^licen[cs]e/i.test(name)) ?? "package.json";
          return section(`${path.replace("node_modules/", "")} - ${version} (${license})`, `${path}/${file}`);
        }),
    );
  };
  return {
    name: "more-licences",
    writeBundle: async ({ dir = "" }) => appendFile(join(dir, licenceFile), (await others()).join("")),
    configureServer({ config, middlewares }) {
      middlewares.use(config.base + licenceFile, (_request, response, next) => {
        Promise.all([packages(), others()]).then((texts) => {
          response.setHeader("Content-Type", "text/plain; charset=utf-8");
          response.end(texts.flat().join(""));
        }, next);
      });
    },
  };
}

/**
 * Writes the program's sign and its few rules of style into the page, and moves the program's style sheet below them:
 * the sign waits for nothing else.
 */
function firstPicture(): Plugin {
  const place = "<!-- first picture -->";
  const sheets = /\s*<link rel="stylesheet" crossorigin[^>]*>/g;
  return {
    name: "first-picture",
    transformIndexHtml: {
      order: "post",
      async handler(html) {
        if (!html.includes(place)) return html;
        const [rules, sign] = await Promise.all(
          ["src/app/intro/firstPicture.css", "assets/intro/sign.svg"].map((file) => readFile(join(root, file), "utf8")),
        );
        const below = html.match(sheets)?.join("") ?? "";
        return html
          .replace(sheets, "")
          .replace("</head>", `  <style>${rules}</style>\n  </head>`)
          .replace(place, `<div id="first-picture" aria-hidden="true">${sign.trim()}</div>`)
          .replace(/\s*<\/body>/, `${below}$&`);
      },
    },
  };
}
