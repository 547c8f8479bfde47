import { accountBaseUrl } from "../client/serviceAddress";
import { accountPlatform } from "./programClient";

/**
 * Address of a page of the website. The site has the account service's origin: on the web that is the program's own.
 */
export function siteUrl(path: string): string {
  const service = accountBaseUrl(accountPlatform(), import.meta.env.VITE_ACCOUNT_SERVICE);
  return new URL(path, new URL(service, location.href)).href;
}
