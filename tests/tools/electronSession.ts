import type { Session } from "electron";

type Handler<Setter extends "setBluetoothPairingHandler" | "setPermissionCheckHandler" | "setPermissionRequestHandler"> = Parameters<Session[Setter]>[0];

/** Keeps the host's rules, for tests to ask. */
class DefaultSession {
  pairingHandler: Handler<"setBluetoothPairingHandler"> = null;
  permissionCheck: Handler<"setPermissionCheckHandler"> = null;
  permissionRequest: Handler<"setPermissionRequestHandler"> = null;

  setBluetoothPairingHandler(handler: this["pairingHandler"]): void { this.pairingHandler = handler; }
  setPermissionCheckHandler(handler: this["permissionCheck"]): void { this.permissionCheck = handler; }
  setPermissionRequestHandler(handler: this["permissionRequest"]): void { this.permissionRequest = handler; }
}

export const session = { defaultSession: new DefaultSession() };
