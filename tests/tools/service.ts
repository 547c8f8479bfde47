import { mkdtemp } from "node:fs/promises";
import { tmpdir } from "node:os";
import type { RequestListener } from "node:http";
import { join } from "node:path";
import { usualLimits, type LimitSizes } from "../../server/account/limits";
import { listen, type ListenOptions } from "../../server/listen";
import { openService, type ServiceOptions } from "../../server/service";
import { removeDatabase } from "./removeDatabase";

/** Rate limits that no test reaches: tests sign in more often than riders do. */
const noLimits = Object.fromEntries(Object.keys(usualLimits).map((name) => [name, 1e6])) as unknown as LimitSizes;

const noSite: RequestListener = (_, response) => {
  response.writeHead(404).end();
};

/** Starts the local service with an empty database on a port of its own. */
export async function startService({
  site = noSite,
  silenceMs,
  ...options
}: Partial<ServiceOptions & Pick<ListenOptions, "site" | "silenceMs">> = {}) {
  const dataFolder = await mkdtemp(join(tmpdir(), "tarnwell-"));
  const service = openService({
    dataFolder,
    siteAddress: () => "https://tarnwell.test",
    limits: noLimits,
    print: () => {},
    ...options,
  });
  const server = await listen({ service, site, host: "127.0.0.1", port: 0, silenceMs });
  return {
    url: `http://127.0.0.1:${server.port}`,
    mailFolder: join(dataFolder, "mails"),
    close: async () => {
      await Promise.all([server.close(), service.close()]);
      removeDatabase(dataFolder);
    },
  };
}
