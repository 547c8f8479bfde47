import { normEmail } from "../src/account/client/inputRules";
import { stravaAddress } from "../src/core/stravaAddress";
import { readMailServer } from "./account/mailServer";
import type { ServiceOptions } from "./service";
import { readOperator, type Operator } from "./site/operator";
import { stravaExchange } from "./strava/exchange";

export interface Settings extends Pick<
  ServiceOptions,
  "dataFolder" | "mailServer" | "mailFolder" | "administrators" | "androidCertificates" | "exchangeStrava" | "proxies"
> {
  host: string;
  port: number;
  siteFolder: string;
  /** What the program talks to besides this service. */
  otherServices: string[];
  /** Where riders reach the site, when that isn't this machine's own address. */
  publicAddress?: string;
  operator: Operator;
}

export function readSettings(env: Readonly<Record<string, string | undefined>>): Settings {
  const port = env.TARNWELL_PORT || "5180";
  if (!/^\d{1,5}$/.test(port) || Number(port) > 65535)
    throw new Error(`TARNWELL_PORT has to be a port number, and "${port}" is none.`);
  const proxies = env.TARNWELL_PROXIES || "0";
  if (!/^\d$/.test(proxies))
    throw new Error(`TARNWELL_PROXIES has to be the number of proxies in front, and "${proxies}" is none.`);
  const url = siteIn(env, "TARNWELL_URL");
  const mailServer = readMailServer(env);
  if (mailServer && !url) throw new Error("TARNWELL_SMTP needs TARNWELL_URL as well: the mails' links lead there.");
  const certificates = (env.TARNWELL_ANDROID_CERTIFICATES ?? "")
    .toUpperCase()
    .split(",")
    .map((each) => each.trim())
    .filter(Boolean);
  const wrong = certificates.find((each) => !/^([\dA-F]{2}:){31}[\dA-F]{2}$/.test(each));
  if (wrong)
    throw new Error(
      `TARNWELL_ANDROID_CERTIFICATES needs SHA-256 fingerprints such as 14:6D:E9:…, and "${wrong}" is none.`,
    );
  const { TARNWELL_STRAVA_ID: id, TARNWELL_STRAVA_SECRET: secret } = env;
  const strava = siteIn(env, "TARNWELL_STRAVA_URL") ?? stravaAddress;
  // Set when the service is built, as it is for the program.
  const groups: string | undefined = import.meta.env.VITE_GROUP_SERVICE;
  return {
    // Only this machine can connect, unless another host is set.
    host: env.TARNWELL_HOST || "127.0.0.1",
    port: Number(port),
    proxies: Number(proxies),
    publicAddress: url,
    operator: readOperator(env),
    dataFolder: env.TARNWELL_DATA || "data",
    siteFolder: env.TARNWELL_SITE || "dist/site",
    otherServices: groups && URL.canParse(groups) ? [strava, groups] : [strava],
    mailServer,
    mailFolder: env.TARNWELL_MAILS || undefined,
    administrators: (env.TARNWELL_ADMINS ?? "").split(",").map(normEmail).filter(Boolean),
    androidCertificates: certificates,
    exchangeStrava:
      id && secret ? stravaExchange({ id: id.trim(), secret: secret.trim(), address: strava }) : undefined,
  };
}

function siteIn(env: Readonly<Record<string, string | undefined>>, name: string): string | undefined {
  const url = env[name]?.trim().replace(/\/+$/, "");
  if (url && !/^https?:\/\/[^\s/?#]+$/.test(url))
    throw new Error(`${name} has to look like https://example.org, and "${url}" doesn't.`);
  return url || undefined;
}

/** The address to type into a browser on this machine. */
export function siteAddress(host: string, port: number): string {
  const name = /^(127\.|0\.0\.0\.0$|::1?$)/.test(host) ? "localhost" : host.includes(":") ? `[${host}]` : host;
  return `http://${name}:${port}`;
}
