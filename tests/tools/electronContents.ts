import { EventEmitter } from "node:events";
import type { KeyboardInputEvent } from "electron";
import type { CDPSession, Page, Route } from "playwright";
import { app } from "./electronApp";
import { IpcMain, ipcMain } from "./electronIpc";
import { preloadScript } from "./electronPreload";
import { answerRequest, toBrowser, toHost } from "./electronProtocol";
import { session } from "./electronSession";

type OpenHandler = (details: { url: string }) => { action: string };

/** An event that a host may prevent. */
const preventable = <T extends object>(name: string, details?: T) =>
  Object.assign(new Event(name, { cancelable: true }), details);

/** A window's page in Chromium, and what the host hears of it. */
export class WebContents extends EventEmitter {
  /** Chromium's page, for tests to look at and to click in. */
  readonly page: Promise<Page>;
  /** Hears only this window's page. */
  readonly ipc = new IpcMain();
  #openHandler: OpenHandler | undefined;
  #isHostLoading = false;
  #isClosing = false;

  constructor(preload?: string) {
    super();
    this.page = this.#open(preload);
    app.emit("web-contents-created", {}, this);
  }

  setWindowOpenHandler(handler: OpenHandler): void {
    this.#openHandler = handler;
  }

  async executeJavaScript(code: string): Promise<unknown> {
    const page = await this.page;
    return page.evaluate(code);
  }

  send(channel: string, ...args: unknown[]): void {
    const told = this.page.then((page) =>
      page.evaluate(([to, values]) => globalThis.electronTell?.(to, values), [channel, args] as const),
    );
    // A message to a page that closes is lost.
    told.catch(() => {});
  }

  /** Presses or releases a key as the rider does: the host sees it first. */
  async sendInputEvent({ type, keyCode }: Pick<KeyboardInputEvent, "type" | "keyCode">): Promise<void> {
    const event = preventable("before-input-event");
    this.emit("before-input-event", event, { type, key: keyCode });
    if (event.defaultPrevented) return;
    const { keyboard } = await this.page;
    await (type === "keyUp" ? keyboard.up(keyCode) : keyboard.down(keyCode));
  }

  async load(address: string): Promise<void> {
    const page = await this.page;
    this.#isHostLoading = true;
    try {
      const { href, origin } = new URL(toBrowser(address));
      if (origin !== "null")
        await page.context().grantPermissions(session.defaultSession.permissionsOf(address), { origin });
      await page.goto(href);
    } catch (error) {
      if (!this.#isClosing) throw error;
    } finally {
      this.#isHostLoading = false;
    }
  }

  async close(): Promise<void> {
    this.#isClosing = true;
    const page = await this.page;
    await page.close();
  }

  async #open(preload: string | undefined): Promise<Page> {
    const page = await app.openPage();
    page.on("load", () => this.emit("did-finish-load"));
    await page.route("**/*", (route) => this.#onRequest(page, route));
    await page.exposeBinding("electronAsk", ({ frame }, kind: "invoke" | "send", channel: string, args: unknown[]) => {
      const event = { sender: this, senderFrame: { url: toHost(frame.url()), parent: frame.parentFrame() } };
      if (kind === "invoke") return ipcMain.answer(event, channel, args);
      for (const listeners of [this.ipc, ipcMain]) listeners.emit(channel, event, ...args);
    });
    if (preload) await page.addInitScript(await preloadScript(preload));
    const session = await page.context().newCDPSession(page);
    session.on("Page.windowOpen", ({ url }) => {
      if (this.#openHandler?.({ url: toHost(url) }).action !== "deny")
        throw new Error("Only hosts that refuse new windows can be tested");
    });
    await session.send("Page.enable");
    await this.#reportBluetoothChoosers(session);
    page.on("popup", (popup) => popup.close());
    return page;
  }

  async #onRequest(page: Page, route: Route): Promise<void> {
    const request = route.request();
    if (request.isNavigationRequest() && request.frame() === page.mainFrame() && !this.#isHostLoading) {
      const url = toHost(request.url());
      const event = preventable("will-navigate", { url });
      this.emit("will-navigate", event, url);
      // An empty answer leaves the page where it is.
      if (event.defaultPrevented) return route.fulfill({ status: 204 });
    }
    return answerRequest(route);
  }

  async #reportBluetoothChoosers(session: CDPSession): Promise<void> {
    let answeredId = "";
    session.on("DeviceAccess.deviceRequestPrompted", ({ id, devices }) => {
      const answer = (deviceId: string) => {
        // A second answer to one chooser crashes the browser.
        if (answeredId === id) return;
        answeredId = id;
        const answered = deviceId
          ? session.send("DeviceAccess.selectPrompt", { id, deviceId })
          : session.send("DeviceAccess.cancelPrompt", { id });
        // The page may have gone meanwhile.
        answered.catch(() => {});
      };
      const found = devices.map((device) => ({ deviceId: device.id, deviceName: device.name }));
      if (answeredId !== id)
        this.emit("select-bluetooth-device", preventable("select-bluetooth-device"), found, answer);
    });
    await session.send("DeviceAccess.enable");
  }
}
