// Stands in for the desktop runtime's module `electron`: the host's own code runs unchanged in Node, with Chromium as
// its window.
export { app } from "./electronApp";
export { ipcMain } from "./electronIpc";
export { protocol } from "./electronProtocol";
export { safeStorage } from "./electronSafeStorage";
export { session } from "./electronSession";
export { BrowserWindow } from "./electronWindow";

/** Addresses that the host has given to the system's browser. */
export const opened: string[] = [];
export const shell = {
  openExternal: async (address: string): Promise<void> => {
    opened.push(address);
  },
};
