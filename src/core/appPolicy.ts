import { contentPolicy } from "./contentPolicy";
import { stravaAddress } from "./stravaAddress";

/** What the page may do in the desktop program and the Android app. Its services come from the same settings of the build as its own. */
export function appPolicy(): string {
  const { VITE_ACCOUNT_SERVICE, VITE_GROUP_SERVICE, TARNWELL_STRAVA_URL } = import.meta.env;
  const addresses: string[] = [
    VITE_ACCOUNT_SERVICE || "http://localhost:5180",
    VITE_GROUP_SERVICE || "ws://localhost:5180",
    TARNWELL_STRAVA_URL || stravaAddress,
  ];
  return contentPolicy(addresses.filter((address) => URL.canParse(address) && isSafe(new URL(address))));
}

/** Without encryption, that is this machine only. */
const isSafe = ({ protocol, hostname }: URL) =>
  ["https:", "wss:"].includes(protocol) || ["localhost", "127.0.0.1"].includes(hostname);

/** The page with the policy in it, for an app that sends no headers. Who may show it in a frame can't be said there. */
export function withAppPolicy(page: string): string {
  const charset = '<meta charset="utf-8">';
  if (!page.includes(charset)) throw new Error(`The page has no ${charset}, behind which its content policy belongs.`);
  return page.replace(
    charset,
    `${charset}\n    <meta http-equiv="Content-Security-Policy" content="${appPolicy().replace(/; frame-ancestors .*$/, "")}">`,
  );
}
