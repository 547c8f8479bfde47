import { EventEmitter } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright";
import { pageArgs } from "../../tools/chromium.mjs";
import { launchBrowser } from "./browser";
import { ipcMain } from "./electronIpc";
import type { BrowserWindow } from "./electronWindow";

/** The host's process: one Chromium and one profile folder for all its windows. */
class App extends EventEmitter {
  readonly isPackaged = false;
  readonly windows = new Set<BrowserWindow>();
  readonly commandLine = {
    appendSwitch: (name: string, value?: string) => {
      this.#switches.push(value === undefined ? `--${name}` : `--${name}=${value}`);
    },
  };
  readonly #switches = [...pageArgs];
  #userData: string | undefined;
  /** An empty page that opens the windows. */
  #opener: Promise<Page> | undefined;
  #lastOpened: Promise<unknown> = Promise.resolve();
  #ending: Promise<void> | undefined;

  /** For tests: the program runs already. */
  isSecondStart = false;
  /** What the host has told the system about itself, for tests to ask. */
  registered: { linkScheme?: string[]; userModelId?: string; isSandboxed?: boolean } = {};

  requestSingleInstanceLock(): boolean {
    return !this.isSecondStart;
  }
  enableSandbox(): void {
    this.registered.isSandboxed = true;
  }
  setAppUserModelId(id: string): void {
    this.registered.userModelId = id;
  }

  setAsDefaultProtocolClient(scheme: string, path?: string, args: string[] = []): boolean {
    this.registered.linkScheme = [scheme, ...(path === undefined ? [] : [path]), ...args];
    return true;
  }

  whenReady(): Promise<void> {
    return Promise.resolve();
  }

  getPath(_name: "userData"): string {
    return (this.#userData ??= mkdtempSync(join(tmpdir(), "tarnwell-host-")));
  }

  quit(): void {
    void this.end();
  }

  /** Does what `quit` does, and resolves when that is done. Only the profile folder is left for the next start. */
  end(): Promise<void> {
    return (this.#ending ??= this.#end().finally(() => {
      this.#ending = undefined;
    }));
  }

  /** After the last test: also removes the profile folder. */
  async forget(): Promise<void> {
    await this.end();
    if (this.#userData) rmSync(this.#userData, { recursive: true, force: true });
    this.#userData = undefined;
  }

  /** A page in a window of its own: as a tab in the background it would get no device chooser. */
  openPage(): Promise<Page> {
    const opener = (this.#opener ??= this.#startBrowser());
    const opened = this.#lastOpened.then(async () => {
      const blank = await opener;
      const [page] = await Promise.all([
        blank.waitForEvent("popup"),
        blank.evaluate(() => {
          window.open("about:blank", "", "popup,noopener");
        }),
      ]);
      return page;
    });
    // One after the other, so that each gets its own.
    this.#lastOpened = opened.catch(() => {});
    return opened;
  }

  onWindowClosed(window: BrowserWindow): void {
    this.windows.delete(window);
    if (this.windows.size === 0 && !this.#ending) this.emit("window-all-closed");
  }

  async #startBrowser(): Promise<Page> {
    const browser = await launchBrowser(this.#switches);
    const context = await browser.newContext({ locale: "de-DE", reducedMotion: "reduce" });
    // A window answers its own requests. What is left comes from a page that the host has refused.
    await context.route("**/*", (route) => route.abort());
    return context.newPage();
  }

  async #end(): Promise<void> {
    await Promise.all([...this.windows].map((window) => window.webContents.close()));
    const opener = await this.#opener;
    this.#opener = undefined;
    await opener?.context().browser()?.close();
    this.emit("quit");
    this.removeAllListeners();
    this.registered = {};
    this.#switches.length = pageArgs.length;
    ipcMain.clear();
  }
}

export const app = new App();
