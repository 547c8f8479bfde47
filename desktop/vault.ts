import { readFile, rename, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { app, ipcMain, safeStorage, type IpcMainInvokeEvent } from "electron";
import { oneByOne } from "../src/core/oneByOne";
import { isSentFrom, ORIGIN } from "./pages";

const longestToken = 4096;
const vaultFile = () => join(app.getPath("userData"), "konto-sitzung.bin");
/** Where a new token is written before it replaces the old one. A crash may leave this file behind. */
const freshFile = () => `${vaultFile()}.new`;
const fromApp = (event: IpcMainInvokeEvent) => isSentFrom(event, ORIGIN);

/** Keeps the page's refresh token in a file that only this user of the system can read. */
export function keepVault(): void {
  // One call after the other, or a slow write could bring back what was signed out.
  const inTurn = oneByOne();
  ipcMain.handle("konto-load", (event) => (fromApp(event) ? inTurn(load) : null));
  ipcMain.handle("konto-save", (event, token: unknown) =>
    fromApp(event) && typeof token === "string" && token.length <= longestToken ? inTurn(() => save(token)) : false,
  );
  ipcMain.handle("konto-clear", (event) => (fromApp(event) ? inTurn(clear) : false));
}

async function load(): Promise<string | null> {
  try {
    if (!(await safeStorage.isAsyncEncryptionAvailable())) return null;
    const { result, shouldReEncrypt } = await safeStorage.decryptStringAsync(await readFile(vaultFile()));
    // The old form can still be read, so a full disk is no reason to sign in again.
    if (shouldReEncrypt) await save(result).catch(() => {});
    return result;
  } catch (error) {
    const { code, message } = error as NodeJS.ErrnoException;
    // Without a file nobody is signed in.
    if (code !== "ENOENT") console.warn("Konto-Sitzung unlesbar:", message);
    return null;
  }
}

async function save(token: string): Promise<boolean> {
  if (!(await safeStorage.isAsyncEncryptionAvailable())) return false;
  const encrypted = await safeStorage.encryptStringAsync(token);
  // A crash in the middle leaves the token from before.
  await writeFile(freshFile(), encrypted, { mode: 0o600, flush: true });
  await rename(freshFile(), vaultFile());
  return true;
}

async function clear(): Promise<boolean> {
  for (const file of [vaultFile(), freshFile()]) await rm(file, { force: true });
  return true;
}
