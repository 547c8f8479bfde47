import { createServer as createHttpServer } from "node:http";
import type { AddressInfo } from "node:net";
import { resolve } from "node:path";
import { createServer as createViteServer, type Plugin, type ViteDevServer } from "vite";
import { refuseUpgrade } from "../server/http/acceptSockets";
import { splitAddress } from "../server/http/address";
import type { Service, ServiceOptions } from "../server/service";
import { siteAddress, type Settings } from "../server/settings";
import { fillPage } from "../server/site/fillPage";
import { isInvitation } from "../server/site/findFile";
import { pageFacts } from "../server/site/pageFacts";

/**
 * The program, the site and the local service on one port, as in the finished program, but straight from the sources:
 * pages and service follow each change.
 */
export async function startDevelopment(
  { host, port, publicAddress, operator, ...settings }: Omit<Settings, "siteFolder">,
  logLevel: "info" | "error" = "info",
) {
  const http = createHttpServer();
  const facts = () =>
    pageFacts({
      operator,
      site: publicAddress ?? url(),
      strava: settings.exchangeStrava !== undefined,
      mails: settings.mailServer !== undefined,
    });
  const filledPages: Plugin = {
    name: "filled-pages",
    transformIndexHtml: { order: "pre", handler: (page) => fillPage(page, facts()) },
  };
  const serve = (config: string, plugins: Plugin[] = []) =>
    createViteServer({
      plugins,
      configFile: resolve(config),
      logLevel,
      clearScreen: false,
      server: { middlewareMode: true, ws: { server: http } },
    });
  const [program, site] = await Promise.all([serve("vite.config.ts"), serve("web/vite.config.ts", [filledPages])]);
  const url = () => siteAddress(host, (http.address() as AddressInfo).port);
  const service = await reloadingService(program, { ...settings, siteAddress: () => publicAddress ?? url() });

  http.on("request", (request, response) => {
    if (service.current()?.handle(request, response)) return;
    const { path } = splitAddress(request.url);
    if (isInvitation(path)) request.url = "/app/";
    // Screens by themselves share one page, which takes the script that lies in the folder of the address.
    if (/^\/app\/src\/.+\/preview\/$/.test(path))
      Object.assign(request, { originalUrl: request.url, url: "/app/tools/preview.html" });
    // The site's pages share the program's pictures and typeface.
    if (/^\/(assets|src)\//.test(path)) request.url = `/app${path}`;
    (/^\/app(\/|$)/.test(request.url ?? "") ? program : site).middlewares(request, response);
  });
  http.on("upgrade", (request, socket, head) => {
    // Vite listens on the same server and takes its own.
    const isVites = request.headers["sec-websocket-protocol"]?.startsWith("vite-");
    if (!isVites && !service.current()?.upgrade(request, socket, head)) refuseUpgrade(socket);
  });
  await new Promise<void>((done, fail) => {
    http.once("error", fail).listen(port, host, done);
  });

  return {
    url: url(),
    async close(): Promise<void> {
      http.closeAllConnections();
      http.close();
      await Promise.all([program.close(), site.close(), service.close()]);
    },
  };
}

/**
 * The service from its sources, opened again after each change. One that can't open is reported and missing until the
 * next change.
 */
async function reloadingService(vite: ViteDevServer, options: ServiceOptions) {
  let service: Service | undefined;
  let latest = Promise.resolve();
  const close = async () => {
    await service?.close();
    service = undefined;
  };
  const reopen = () =>
    (latest = latest
      .then(close)
      .then(async () => {
        vite.environments.ssr.moduleGraph.invalidateAll();
        const { openService } = (await vite.ssrLoadModule("/server/service.ts")) as typeof import("../server/service");
        service = openService(options);
      })
      .catch((error: unknown) => {
        console.error(error);
      }));
  await reopen();
  vite.watcher.on("all", (_event, file) => {
    if (!file.startsWith(resolve("server")) || file.endsWith(".test.ts")) return;
    void reopen().then(() => {
      if (service) console.log("The service has started anew.");
    });
  });
  return { current: () => service, close: () => latest.then(close) };
}
