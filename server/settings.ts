export interface Settings {
  host: string;
  port: number;
  dataFolder: string;
  siteFolder: string;
}

export function readSettings(env: Readonly<Record<string, string | undefined>>): Settings {
  const port = env.TARNWELL_PORT || "5180";
  if (!/^\d{1,5}$/.test(port) || Number(port) > 65535) throw new Error(`TARNWELL_PORT has to be a port number, and "${port}" is none.`);
  return {
    // Only this machine can connect, unless another host is set.
    host: env.TARNWELL_HOST || "127.0.0.1",
    port: Number(port),
    dataFolder: env.TARNWELL_DATA || "data",
    siteFolder: env.TARNWELL_SITE || "dist/site",
  };
}

/** The address to type into a browser on this machine. */
export function siteAddress(host: string, port: number): string {
  const name = /^(127\.|0\.0\.0\.0$|::1?$)/.test(host) ? "localhost" : host.includes(":") ? `[${host}]` : host;
  return `http://${name}:${port}`;
}
