import { existsSync, readFileSync } from "node:fs";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { build, type Plugin } from "vite";
import { listen } from "../server/listen";
import { openService, type ServiceOptions } from "../server/service";
import { serveSite } from "../server/site/serveSite";

/**
 * Program and site, built once into a folder of their own: what somebody saves meanwhile changes nothing in them.
 * `addresses` may lead to pages below src/ or tools/.
 */
export async function startPreviewSite(
  addresses: readonly string[],
  clocks: Pick<ServiceOptions, "now" | "steadyNow"> = {},
) {
  const pages = [
    ...new Set(addresses.flatMap((address) => /^\/app\/((?:src|tools)\/.+\/)/.exec(address)?.[1] ?? [])),
  ].map((page) => resolve(page, "index.html"));
  const folder = await mkdtemp(join(tmpdir(), "tarnwell-previews-"));
  const site = join(folder, "site");
  // React and the program then report faults as they do in development.
  process.env.NODE_ENV = "development";
  const options = { mode: "development", logLevel: "error", clearScreen: false } as const;
  const output = {
    emptyOutDir: false,
    minify: false,
    reportCompressedSize: false,
    chunkSizeWarningLimit: Infinity,
  } as const;
  await Promise.all([
    build({ ...options, configFile: "web/vite.config.ts", build: { ...output, outDir: site } }),
    build({
      ...options,
      configFile: "vite.config.ts",
      plugins: [sharedPage(pages)],
      build: { ...output, outDir: join(site, "app"), rolldownOptions: { input: [resolve("index.html"), ...pages] } },
    }),
  ]);
  let url = "";
  const service = openService({ dataFolder: join(folder, "data"), siteAddress: () => url, print: () => {}, ...clocks });
  // Preview pages have their styles in them, which the site's content policy would forbid.
  const server = await listen({ service, site: serveSite(site, ""), host: "127.0.0.1", port: 0 });
  url = `http://localhost:${server.port}`;
  return {
    url,
    async close(): Promise<void> {
      await Promise.all([server.close(), service.close()]);
      await rm(folder, { recursive: true, force: true });
    },
  };
}

/** Folders without a page of their own share one, which takes the script that lies beside it. */
function sharedPage(pages: readonly string[]): Plugin {
  const missing = new Set(pages.filter((page) => !existsSync(page)));
  return {
    name: "shared-preview-page",
    enforce: "pre",
    resolveId: (id) => (missing.has(id) ? id : undefined),
    load: (id) => (missing.has(id) ? readFileSync("tools/preview.html", "utf8") : undefined),
  };
}
