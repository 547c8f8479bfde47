import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { listen } from "../../server/listen";
import { openService } from "../../server/service";

/** The local service with an empty database on a port of its own. Behind it stands no site. */
export async function startService() {
  const dataFolder = await mkdtemp(join(tmpdir(), "tarnwell-"));
  const service = openService({ dataFolder });
  const server = await listen({ service, site: (_, response) => { response.writeHead(404).end(); }, host: "127.0.0.1", port: 0 });
  return {
    url: `http://127.0.0.1:${server.port}`,
    close: async () => {
      await Promise.all([server.close(), service.close()]);
      await rm(dataFolder, { recursive: true });
    },
  };
}
