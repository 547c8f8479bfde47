import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import type { RequestListener } from "node:http";
import { join } from "node:path";
import { listen } from "../../server/listen";
import { openService, type ServiceOptions } from "../../server/service";

/** Tests sign in more often than riders do. */
const noLimits = { passwordsPerAccount: 1e6, passwordsPerAddress: 1e6, registrationsPerAddress: 1e6, mails: 1e6 };

const noSite: RequestListener = (_, response) => { response.writeHead(404).end(); };

/** The local service with an empty database on a port of its own. */
export async function startService({ site = noSite, ...options }: Partial<ServiceOptions> & { site?: RequestListener } = {}) {
  const dataFolder = await mkdtemp(join(tmpdir(), "tarnwell-"));
  const service = openService({ dataFolder, siteAddress: () => "https://tarnwell.test", limits: noLimits, print: () => {}, ...options });
  const server = await listen({ service, site, host: "127.0.0.1", port: 0 });
  return {
    url: `http://127.0.0.1:${server.port}`,
    mailFolder: join(dataFolder, "mails"),
    close: async () => {
      await Promise.all([server.close(), service.close()]);
      await rm(dataFolder, { recursive: true });
    },
  };
}
