import { contextBridge, ipcRenderer } from "electron";
import type { DevicePicker, FoundDevice } from "../../src/core/desktopBridges";

const picker: DevicePicker = {
  onDevices(handler) {
    ipcRenderer.on("devices", (_event, devices: FoundDevice[]) => handler(devices));
  },
  choose: (id) => ipcRenderer.send("picker-choose", id),
  cancel: () => ipcRenderer.send("picker-cancel"),
};
contextBridge.exposeInMainWorld("picker", picker);
