import { readFileSync } from "node:fs";
import type { BrowserContext, Page } from "playwright";
import { withAppPolicy } from "../../src/core/appPolicy";

const bridgeScript = readFileSync("node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js", "utf8");

type Fields = Record<string, unknown>;
interface Call {
  callbackId: string;
  pluginId: string;
  methodName: string;
  options: Fields;
}

/** Stands in for a phone with our app: page and bridge run in Chromium, and what the app's Java does happens here. */
export class AndroidPhone {
  /** The screen doesn't go dark. */
  isKeptOn = false;
  /** The app has gone to the background. */
  isAway = false;
  #programUrl = "";
  #page: Page | undefined;
  #linkListener: string | undefined;
  #waitingLinks: string[] = [];
  readonly #plugins: Readonly<Record<string, Readonly<Record<string, (options: Fields) => unknown>>>> = {
    CapacitorHttp: { request: (call) => this.#request(call) },
    TarnwellIntro: { soundAllowed: () => ({ allowed: false }) },
    TarnwellLink: {},
    TarnwellFiles: { save: () => ({ saved: false }), share: () => ({ shared: false }) },
    TarnwellScreen: {
      keepOn: ({ on }) => {
        this.isKeptOn = on === true;
      },
    },
  };

  /**
   * The app's page as the phone shows it. Its files and its service come from the program that runs at this address.
   */
  async start(context: BrowserContext, programUrl: string): Promise<Page> {
    this.#programUrl = programUrl;
    await context.route(/^https?:\/\/localhost(:5180)?\//, async (route) => {
      const { pathname, search } = new URL(route.request().url());
      const response = await route.fetch({ url: programUrl + pathname + search });
      // The app's own files come without a policy in their headers: its page has the policy inside.
      const { "content-security-policy": policy, ...headers } = response.headers();
      await route.fulfill({ response, headers, ...(policy && { body: withAppPolicy(await response.text()) }) });
    });
    await context.exposeFunction("callPhone", (text: string) => this.#answer(JSON.parse(text) as Call));
    const headers = Object.entries(this.#plugins).map(([name, methods]) => ({
      name,
      methods: [
        { name: "addListener" },
        { name: "removeListener" },
        ...Object.keys(methods).map((method) => ({ name: method, rtype: "promise" })),
      ],
    }));
    await context.addInitScript(`
      window.androidBridge = { postMessage: (text) => { callPhone(text); } };
      window.Capacitor = { DEBUG: false, isLoggingEnabled: false, Plugins: {} };
      window.WEBVIEW_SERVER_URL = "https://localhost";
      ${bridgeScript}
      window.Capacitor.PluginHeaders = ${JSON.stringify(headers)};`);
    this.#page = await context.newPage();
    await this.#page.goto("https://localhost/app/");
    return this.#page;
  }

  /** Opens a link. Like the real app, this keeps it until the page listens. */
  openLink(url: string): void {
    if (this.#linkListener)
      this.#send({
        callbackId: this.#linkListener,
        pluginId: "TarnwellLink",
        methodName: "addListener",
        success: true,
        save: true,
        data: { url },
      });
    else this.#waitingLinks.push(url);
  }

  /** Presses the phone's back button, which `MainActivity` handles like this. */
  async pressBack(): Promise<void> {
    if (!this.#page) return;
    const session = await this.#page.context().newCDPSession(this.#page);
    const { currentIndex } = await session.send("Page.getNavigationHistory");
    await session.detach();
    // Before the app's page stands the blank one with which every tab begins.
    if (currentIndex > 1) await this.#page.evaluate("history.back()");
    else this.isAway = true;
  }

  async #answer({ callbackId, pluginId, methodName, options }: Call): Promise<void> {
    if (methodName === "addListener") {
      this.#linkListener = callbackId;
      for (const url of this.#waitingLinks.splice(0)) this.openLink(url);
      return;
    }
    const data = await this.#plugins[pluginId]?.[methodName]?.(options);
    this.#send({ callbackId, pluginId, methodName, success: true, save: false, data });
  }

  async #request({ url, method, headers, data }: Fields): Promise<Fields> {
    const { pathname, search } = new URL(String(url));
    const reply = await fetch(this.#programUrl + pathname + search, {
      method: String(method),
      headers: headers as Record<string, string>,
      body: data as string | undefined,
    });
    return { status: reply.status, data: await reply.text() };
  }

  #send(result: Fields): void {
    const told = this.#page?.evaluate((text) => {
      (
        globalThis as unknown as { androidBridge: { onmessage(event: { data: string }): void } }
      ).androidBridge.onmessage({ data: text });
    }, JSON.stringify(result));
    // A page that is loaded anew, or closes, waits for no answer.
    told?.catch(() => {});
  }
}
