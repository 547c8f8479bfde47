import { contextBridge, ipcRenderer } from "electron";
import type { DesktopVault } from "../src/core/desktopBridges";

const vault: DesktopVault = {
  load: () => ipcRenderer.invoke("konto-load"),
  save: (token) => ipcRenderer.invoke("konto-save", token),
  clear: () => ipcRenderer.invoke("konto-clear"),
};
contextBridge.exposeInMainWorld("tarnwellVault", vault);
