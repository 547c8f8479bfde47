import { servicePath, type ClientKind } from "./protocol";

/** The service that `npm start` runs on the same machine. */
const localService = `http://localhost:5180${servicePath}`;

/** Where a client finds the service. Apps take the configured address when it is safe: https, or this machine. */
export function accountBaseUrl(client: ClientKind, configured = ""): string {
  if (client === "web") return servicePath;
  const address = configured.trim().replace(/\/+$/, "");
  return /^(https:\/\/[^\s/?#]+|http:\/\/localhost(:\d+)?)(\/[^\s?#]*)?$/.test(address) ? address : localService;
}
