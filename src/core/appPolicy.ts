import { contentPolicy } from "./contentPolicy";
import { stravaAddress } from "./stravaAddress";

/**
 * Content security policy for the page in the desktop program and the Android app. It allows connections to the account
 * service, the group service and Strava, at the addresses set for the build or else the usual ones. Unencrypted
 * addresses are left out, unless they lead to this machine.
 */
export function appPolicy(): string {
  const { VITE_ACCOUNT_SERVICE, VITE_GROUP_SERVICE, TARNWELL_STRAVA_URL } = import.meta.env;
  const addresses: string[] = [
    VITE_ACCOUNT_SERVICE || "http://localhost:5180",
    VITE_GROUP_SERVICE || "ws://localhost:5180",
    TARNWELL_STRAVA_URL || stravaAddress,
  ];
  return contentPolicy(addresses.filter((address) => URL.canParse(address) && isSafe(new URL(address))));
}

/** Whether an address is encrypted, or leads to this machine only. */
const isSafe = ({ protocol, hostname }: URL) =>
  ["https:", "wss:"].includes(protocol) || ["localhost", "127.0.0.1"].includes(hostname);

/**
 * Writes the policy into the HTML of the page, for an app that sends no headers. `frame-ancestors` is left out, since
 * it only works in a header.
 */
export function withAppPolicy(page: string): string {
  const charset = '<meta charset="utf-8">';
  if (!page.includes(charset)) throw new Error(`The page has no ${charset}, behind which its content policy belongs.`);
  return page.replace(
    charset,
    `${charset}\n    <meta http-equiv="Content-Security-Policy" content="${appPolicy().replace(/; frame-ancestors .*$/, "")}">`,
  );
}
