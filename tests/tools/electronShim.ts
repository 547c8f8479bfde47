// Stands in for the desktop runtime's module `electron`: the host's own code runs unchanged in Node, with Chromium as its window.
import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import { readFile } from "node:fs/promises";
import { fileURLToPath } from "node:url";
import { contentType } from "../../src/core/contentType";

export { app } from "./electronApp";
export { ipcMain } from "./electronIpc";
export { protocol } from "./electronProtocol";
export { BrowserWindow } from "./electronWindow";

export const net = {
  /** Only for files. */
  async fetch(address: string): Promise<Response> {
    const file = fileURLToPath(address);
    const content = await readFile(file).catch(() => { throw new Error("net::ERR_FILE_NOT_FOUND"); });
    return new Response(new Uint8Array(content), { headers: { "content-type": contentType(file) } });
  },
};

const userKey = randomBytes(32);
const cipher = "aes-256-gcm";

export const safeStorage = {
  isEncryptionAvailable: () => true,
  encryptString(text: string): Buffer {
    const start = randomBytes(12);
    const sealing = createCipheriv(cipher, userKey, start);
    const sealed = Buffer.concat([sealing.update(text, "utf8"), sealing.final()]);
    return Buffer.concat([start, sealing.getAuthTag(), sealed]);
  },
  decryptString(encrypted: Buffer): string {
    const opening = createDecipheriv(cipher, userKey, encrypted.subarray(0, 12)).setAuthTag(encrypted.subarray(12, 28));
    return opening.update(encrypted.subarray(28), undefined, "utf8") + opening.final("utf8");
  },
};

type PairingHandler = (details: { deviceId: string; pairingKind: string }, answer: (response: { confirmed: boolean }) => void) => void;

export const session = {
  defaultSession: {
    /** For tests to ask. */
    pairingHandler: undefined as PairingHandler | undefined,
    setBluetoothPairingHandler(handler: PairingHandler): void { this.pairingHandler = handler; },
  },
};

/** Addresses that the host has given to the system's browser. */
export const opened: string[] = [];
export const shell = {
  openExternal: async (address: string): Promise<void> => { opened.push(address); },
};
