import { existsSync } from "node:fs";
import { build } from "vite";

type Listener = (event: object, ...args: unknown[]) => void;

declare global {
  /** Set up by the window: carries a page's message to the host. */
  var electronAsk: (kind: "invoke" | "send", channel: string, args: unknown[]) => Promise<unknown>;
  /** Set up below: brings the host's message to the page. */
  var electronTell: ((channel: string, args: unknown[]) => void) | undefined;
}

/** Runs inside the page, before its own scripts. */
function runPreload(preload: (require: () => object, module: object, exports: object) => void): void {
  if (window !== window.top) return;
  const listeners = new Map<string, Listener[]>();
  globalThis.electronTell = (channel, args) => listeners.get(channel)?.forEach((listener) => listener({}, ...args));
  const contextBridge = {
    exposeInMainWorld(name: string, api: unknown) {
      Object.assign(globalThis, { [name]: api });
    },
  };
  const ipcRenderer = {
    invoke: (channel: string, ...args: unknown[]) => electronAsk("invoke", channel, args),
    send(channel: string, ...args: unknown[]) {
      void electronAsk("send", channel, args);
    },
    on(channel: string, listener: Listener) {
      listeners.set(channel, [...(listeners.get(channel) ?? []), listener]);
    },
  };
  preload(() => ({ contextBridge, ipcRenderer }), { exports: {} }, {});
}

const scripts = new Map<string, Promise<string>>();

/** A page script from the host's preload script, which all windows with the same one share. */
export function preloadScript(file: string): Promise<string> {
  const script = scripts.get(file) ?? buildScript(file);
  scripts.set(file, script);
  return script;
}

/**
 * Builds the page script. A preload script that isn't built yet (`preload.cjs`) is taken from its source
 * (`preload.ts`).
 */
async function buildScript(file: string): Promise<string> {
  const input = existsSync(file) ? file : file.replace(/\.c?js$/, ".ts");
  const built = await build({
    configFile: false,
    logLevel: "error",
    build: { ssr: true, write: false, rolldownOptions: { input, external: ["electron"], output: { format: "cjs" } } },
  });
  if (!("output" in built)) throw new Error(`${input} gives no single script`);
  return `(${runPreload.toString()})((require, module, exports) => {\n${built.output[0].code}\n});`;
}
