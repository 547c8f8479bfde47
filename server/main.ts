import { contentPolicy } from "../src/core/contentPolicy";
import { listen } from "./listen";
import { openService } from "./service";
import { readSettings, siteAddress } from "./settings";
import { serveSite } from "./site/serveSite";

async function start(): Promise<void> {
  const { host, port, siteFolder, publicAddress, otherServices, ...settings } = readSettings(process.env);
  let address = siteAddress(host, port);
  const service = openService({ ...settings, siteAddress: () => publicAddress ?? address });
  try {
    const server = await listen({ service, site: serveSite(siteFolder, contentPolicy(otherServices)), host, port });
    const stop = () => void Promise.all([server.close(), service.close()]);
    process.once("SIGINT", stop).once("SIGTERM", stop);
    address = siteAddress(host, server.port);
    console.log(`Tarnwell: ${address}/app/\nWebsite:  ${address}/`);
  } catch (error) {
    await service.close();
    // No other port instead: a browser keeps a rider's data per address, and they would seem lost.
    if ((error as NodeJS.ErrnoException).code === "EADDRINUSE") {
      throw new Error(`Port ${port} is taken: end the program that uses it, or set TARNWELL_PORT to another one.`, { cause: error });
    }
    throw error;
  }
}

start().catch((error: unknown) => {
  console.error(`Tarnwell can't start. ${error instanceof Error ? error.message : String(error)}`);
  process.exitCode = 1;
});
