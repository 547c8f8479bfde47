import { app, session, shell, type PermissionRequest, type WebContents } from "electron";
import { isAt, ORIGIN } from "./pages";

/**
 * What our page may do without asking; the runtime would allow every page everything. "loopback-network" is the service
 * on this machine.
 */
const permissions = new Set([
  "clipboard-sanitized-write",
  "notifications",
  "screen-wake-lock",
  "fullscreen",
  "loopback-network",
]);

/** Keeps all windows to our own pages. Has to be called before the first one opens. */
export function guardPages(): void {
  const { defaultSession } = session;
  const mayUse = (permission: string, address: string | undefined) =>
    permissions.has(permission) && isAt(address, ORIGIN);
  defaultSession.setPermissionCheckHandler((_page, permission, origin, { requestingUrl }) =>
    mayUse(permission, requestingUrl ?? origin),
  );
  defaultSession.setPermissionRequestHandler((_page, permission, answer, details) =>
    answer(mayUse(permission, (details as PermissionRequest).requestingUrl)),
  );
  // Allows only pairing by a mere confirmation, since nobody can type a PIN here.
  defaultSession.setBluetoothPairingHandler(({ pairingKind }, answer) =>
    answer({ confirmed: pairingKind === "confirm" }),
  );
  app.on("web-contents-created", (_event, page) => keepInside(page));
}

function keepInside(page: WebContents): void {
  page.on("will-attach-webview", (event) => event.preventDefault());
  page.on("will-navigate", (event) => {
    if (isAt(event.url, ORIGIN)) return;
    event.preventDefault();
    openOutside(event.url);
  });
  page.setWindowOpenHandler(({ url }) => {
    openOutside(url);
    return { action: "deny" };
  });
}

/** Opens an https address in the system's browser. Other kinds are ignored, since they could start programs. */
function openOutside(address: string): void {
  if (URL.canParse(address) && new URL(address).protocol === "https:") shell.openExternal(address).catch(() => {});
}
