import { EventEmitter } from "node:events";
import { pathToFileURL } from "node:url";
import type { BrowserWindowConstructorOptions } from "electron";
import { app } from "./electronApp";
import { WebContents } from "./electronContents";

export class BrowserWindow extends EventEmitter {
  static getAllWindows(): BrowserWindow[] {
    return [...app.windows];
  }

  readonly webContents: WebContents;
  #isDestroyed = false;
  #isMinimized = false;
  #isFullScreen = false;

  constructor(readonly options: BrowserWindowConstructorOptions = {}) {
    super();
    app.windows.add(this);
    this.webContents = new WebContents(options.webPreferences?.preload);
    void this.webContents.page.then((page) => page.once("close", () => this.#onClosed()));
  }

  loadURL(address: string): Promise<void> {
    return this.webContents.load(address);
  }
  loadFile(file: string): Promise<void> {
    return this.webContents.load(pathToFileURL(file).href);
  }

  close(): void {
    void this.webContents.close();
  }
  isDestroyed(): boolean {
    return this.#isDestroyed;
  }

  minimize(): void {
    this.#isMinimized = true;
  }
  restore(): void {
    this.#isMinimized = false;
  }
  isMinimized(): boolean {
    return this.#isMinimized;
  }
  setFullScreen(isFullScreen: boolean): void {
    this.#isFullScreen = isFullScreen;
  }
  isFullScreen(): boolean {
    return this.#isFullScreen;
  }
  focus(): void {}
  removeMenu(): void {}

  #onClosed(): void {
    this.#isDestroyed = true;
    // The runtime's own types know the parent as a real window.
    for (const window of app.windows) if (Object.is(window.options.parent, this)) window.close();
    this.emit("closed");
    app.onWindowClosed(this);
  }
}
