// The program, the site and the local service on one port, as in the finished program, but straight from the sources.
import { createServer as createHttpServer } from "node:http";
import { resolve } from "node:path";
import { createServer as createViteServer } from "vite";

/**
 * Pages reload when their files change; the service starts anew when its own do.
 * @param {{ port?: number, dataFolder?: string, quiet?: boolean }} [options]
 */
export async function startDevelopment({ port = Number(process.env.TARNWELL_PORT || 5180), dataFolder = process.env.TARNWELL_DATA || "data", quiet = false } = {}) {
  const http = createHttpServer();
  const [program, site] = await Promise.all(["vite.config.ts", "web/vite.config.ts"].map((config) =>
    createViteServer({ configFile: resolve(config), logLevel: quiet ? "error" : "info", clearScreen: false, server: { middlewareMode: true, ws: { server: http } } })));
  const service = await reloadingService(program, dataFolder);

  http.on("request", (request, response) => {
    if (service.current()?.handle(request, response)) return;
    // An invitation's address shows the program too, and the site's pages share the program's pictures.
    const url = (request.url ?? "/").replace(/^\/[gf]\/[\w-]+\/?(?=\?|$)/, "/app/").replace(/^\/assets\//, "/app/assets/");
    request.url = url;
    (/^\/app(\/|$)/.test(url) ? program : site).middlewares(request, response);
  });
  // Vite listens on the same server and takes its own.
  http.on("upgrade", (request, socket, head) => { service.current()?.upgrade(request, socket, head); });
  await new Promise((done, fail) => { http.once("error", fail).listen(port, "127.0.0.1", () => done(undefined)); });

  const { port: opened } = /** @type {import("node:net").AddressInfo} */ (http.address());
  const url = `http://localhost:${opened}`;
  if (!quiet) console.log(`Tarnwell, reloading on change: ${url}/app/`);
  return {
    url,
    async close() {
      http.closeAllConnections();
      http.close();
      await Promise.all([program.close(), site.close(), service.close()]);
    },
  };
}

/**
 * The service from its sources, opened again after each change. One that can't open is reported and missing until the next change.
 * @param {import("vite").ViteDevServer} vite @param {string} dataFolder
 */
async function reloadingService(vite, dataFolder) {
  /** @type {import("../server/service").Service | undefined} */
  let service;
  let latest = Promise.resolve();
  const close = async () => {
    await service?.close();
    service = undefined;
  };
  const reopen = () => latest = latest.then(close).then(async () => {
    vite.environments.ssr.moduleGraph.invalidateAll();
    service = (await vite.ssrLoadModule("/server/service.ts")).openService({ dataFolder });
  }).catch((error) => { console.error(error); });
  await reopen();
  vite.watcher.on("all", (_event, file) => {
    if (!file.startsWith(resolve("server")) || file.endsWith(".test.ts")) return;
    void reopen().then(() => { if (service) console.log("The service has started anew."); });
  });
  return { current: () => service, close: () => latest.then(close) };
}
