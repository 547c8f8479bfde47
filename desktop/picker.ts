import { join } from "node:path";
import { BrowserWindow, type BluetoothDevice } from "electron";
import type { FoundDevice } from "../src/core/desktopBridges";
import { pickerOrigin } from "./pages";

let picker: BrowserWindow | undefined;
/** Ends the page's request with a device's id, or with an empty text for none. */
let pickCallback: ((id: string) => void) | undefined;
let lastDevices: FoundDevice[] = [];

/**
 * Shows the Bluetooth devices that were found so far. While a page waits for one, the runtime calls this again with
 * each new device.
 */
export function showPicker(
  parent: BrowserWindow,
  devices: readonly BluetoothDevice[],
  callback: (id: string) => void,
): void {
  pickCallback = callback;
  lastDevices = devices.map(({ deviceId, deviceName }) => ({ id: deviceId, name: deviceName }));
  if (picker && !picker.isDestroyed()) picker.webContents.send("devices", lastDevices);
  else picker = openPicker(parent);
}

function openPicker(parent: BrowserWindow): BrowserWindow {
  const opened = new BrowserWindow({
    parent,
    modal: true,
    width: 420,
    height: 460,
    resizable: false,
    minimizable: false,
    maximizable: false,
    title: "Gerät wählen",
    backgroundColor: "#151A22",
    autoHideMenuBar: true,
    webPreferences: {
      preload: join(import.meta.dirname, "picker/bridge.cjs"),
      contextIsolation: true,
      sandbox: true,
      nodeIntegration: false,
      spellcheck: false,
    },
  });
  opened.removeMenu();
  // Only this window's page is heard here.
  const { ipc } = opened.webContents;
  ipc.on("picker-choose", (_event, id: unknown) => {
    const chosen = lastDevices.find((device) => device.id === id);
    if (opened === picker && chosen) answer(chosen.id);
  });
  ipc.on("picker-cancel", () => {
    if (opened === picker) answer("");
  });
  opened.webContents.on("did-finish-load", () => opened.webContents.send("devices", lastDevices));
  // A window that was answered may close only when the next one is open.
  opened.on("closed", () => {
    if (opened === picker) answer("");
  });
  opened.loadURL(`${pickerOrigin}/`).catch(() => {
    if (!opened.isDestroyed()) opened.close();
  });
  return opened;
}

function answer(id: string): void {
  const [answered, callback] = [picker, pickCallback];
  picker = undefined;
  pickCallback = undefined;
  lastDevices = [];
  callback?.(id);
  if (answered && !answered.isDestroyed()) answered.close();
}
