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
    createViteServer({ configFile: resolve(config), logLevel: quiet ? "error" : "info", clearScreen: false, server: { middlewareMode: { server: http } } })));

  const openService = async () => (await program.ssrLoadModule("/server/service.ts")).openService({ dataFolder });
  let service = await openService();
  program.watcher.on("change", async (file) => {
    if (!file.startsWith(resolve("server")) || file.endsWith(".test.ts")) return;
    await service.close();
    service = await openService();
    console.log("The service has started anew.");
  });

  http.on("request", (request, response) => {
    if (service.handle(request, response)) return;
    // An invitation's address shows the program too.
    if (/^\/[gf]\/[\w-]+\/?(\?|$)/.test(request.url ?? "")) request.url = "/app/";
    const pages = /^\/app(\/|$)/.test(request.url ?? "") ? program : site;
    pages.middlewares(request, response);
  });
  http.on("upgrade", (request, socket, head) => { service.upgrade(request, socket, head); });
  await new Promise((resolve, reject) => { http.once("error", reject).listen(port, "127.0.0.1", () => resolve(undefined)); });

  const address = /** @type {import("node:net").AddressInfo} */ (http.address());
  const url = `http://localhost:${address.port}`;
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
