import { existsSync } from "node:fs";
import { join } from "node:path";
import { contentPolicy } from "../src/core/contentPolicy";
import { listen } from "./listen";
import { openService } from "./service";
import { readSettings, siteAddress } from "./settings";
import { pageFacts } from "./site/pageFacts";
import { serveSite } from "./site/serveSite";

async function start(): Promise<void> {
  const { host, port, siteFolder, publicAddress, otherServices, operator, ...settings } = readSettings(process.env);
  if (!existsSync(join(siteFolder, "app/index.html")))
    throw new Error(`There is no site in "${siteFolder}": build it, or set TARNWELL_SITE to its folder.`);
  let address = siteAddress(host, port);
  const site = () => publicAddress ?? address;
  const service = openService({ ...settings, siteAddress: site });
  const facts = () =>
    pageFacts({
      operator,
      site: site(),
      strava: settings.exchangeStrava !== undefined,
      mails: settings.mailServer !== undefined,
      setup: existsSync(join(siteFolder, "download/Tarnwell-Setup.exe")),
    });
  try {
    const server = await listen({
      service,
      site: serveSite(siteFolder, contentPolicy(otherServices), facts),
      host,
      port,
    });
    const stop = () => void Promise.all([server.close(), service.close()]);
    process.once("SIGINT", stop).once("SIGTERM", stop);
    address = siteAddress(host, server.port);
    console.log(`Tarnwell: ${address}/app/\nWebsite:  ${address}/`);
  } catch (error) {
    await service.close();
    // Doesn't try another port: browsers keep a rider's data per address, and it would seem lost.
    if ((error as NodeJS.ErrnoException).code === "EADDRINUSE") {
      throw new Error(`Port ${port} is taken: end the program that uses it, or set TARNWELL_PORT to another one.`, {
        cause: error,
      });
    }
    throw error;
  }
}

// Printing may fail: the terminal or a pipe's reader may be gone, or the log's disk full. Without a listener, the
// second line that nobody takes would end the service.
for (const stream of [process.stdout, process.stderr]) stream.on("error", () => {});

start().catch((error: unknown) => {
  console.error(`Tarnwell can't start. ${error instanceof Error ? error.message : String(error)}`);
  process.exitCode = 1;
});
