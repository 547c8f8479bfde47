import type { Route } from "../http/route";

export const appLinksPath = "/.well-known/assetlinks.json";

/**
 * Android asks here whether links to this site may open in an app: only in ours, signed with one of these certificates.
 */
export function appLinkRoutes(certificates: readonly string[]): readonly Route[] {
  const body =
    certificates.length === 0
      ? []
      : [
          {
            relation: ["delegate_permission/common.handle_all_urls"],
            target: { namespace: "android_app", package_name: "app.tarnwell", sha256_cert_fingerprints: certificates },
          },
        ];
  return [{ method: "GET", path: appLinksPath, handle: async () => ({ status: 200, body }) }];
}
