import type { Session } from "electron";

type Handler<
  Setter extends "setBluetoothPairingHandler" | "setPermissionCheckHandler" | "setPermissionRequestHandler",
> = Parameters<Session[Setter]>[0];

const browserNames = {
  "clipboard-sanitized-write": "clipboard-write",
  "loopback-network": "local-network-access",
  notifications: "notifications",
} as const;

/** Keeps the host's rules, for tests to ask. */
class DefaultSession {
  pairingHandler: Handler<"setBluetoothPairingHandler"> = null;
  permissionCheck: Handler<"setPermissionCheckHandler"> = null;
  permissionRequest: Handler<"setPermissionRequestHandler"> = null;

  /** What the host lets this address do, by the browser's names: without a check, all of it. */
  permissionsOf(requestingUrl: string): string[] {
    const isGranted = (permission: keyof typeof browserNames) =>
      this.permissionCheck?.(null, permission, requestingUrl, { isMainFrame: true, requestingUrl }) ?? true;
    return (Object.keys(browserNames) as (keyof typeof browserNames)[])
      .filter(isGranted)
      .map((permission) => browserNames[permission]);
  }

  setBluetoothPairingHandler(handler: this["pairingHandler"]): void {
    this.pairingHandler = handler;
  }
  setPermissionCheckHandler(handler: this["permissionCheck"]): void {
    this.permissionCheck = handler;
  }
  setPermissionRequestHandler(handler: this["permissionRequest"]): void {
    this.permissionRequest = handler;
  }
}

export const session = { defaultSession: new DefaultSession() };
