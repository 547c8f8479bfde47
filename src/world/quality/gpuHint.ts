import { parseJson } from "../../core/json";
import { pageStore } from "../../core/storage";
import { cleanRendererName } from "./gpuName";
import { probeGraphics } from "./probeGraphics";

/** What the page is shown by. */
export interface GpuBrowser {
  readonly agent: string;
  readonly renderer: string;
}

export interface BrowserProgram {
  name: string;
  file?: string;
}

/** Where the rider was when the guide was opened. */
interface GuideStart {
  renderer: string;
  at: number;
}

/** Offers help, says that it didn't work, or that it did. */
export type GpuBannerState = "hint" | "still" | "done";

const closedKey = "tarnwell.gpuHint.closed";
const startKey = "tarnwell.gpuGuide.start";
/** Less is not enough to follow the guide and start the browser again. */
const followedMs = 120_000;

let probed: string | undefined;

export const thisBrowser: GpuBrowser = {
  get agent() {
    return navigator.userAgent;
  },
  get renderer() {
    return (probed ??= probeGraphics(false).renderer);
  },
};

/** The sparing chip of a laptop, which may have a strong one beside it. */
export function isIntegratedGpu(renderer: string): boolean {
  const name = cleanRendererName(renderer);
  return /intel/i.test(name) ? !/\barc (pro )?[ab]\d/i.test(name) : /radeon *(graphics|vega|\d{3}m)/i.test(name);
}

/** The desktop program chooses the strong chip itself. */
const isWindowsBrowser = (agent: string): boolean => agent.includes("Windows") && !agent.includes("Electron");

export const canSwitchGpu = ({ agent, renderer }: GpuBrowser): boolean =>
  isWindowsBrowser(agent) && isIntegratedGpu(renderer);

/** Most browsers also name others: the first that fits counts. */
const programs: readonly (readonly [mark: string, program: BrowserProgram])[] = [
  ["Edg/", { name: "Microsoft Edge", file: String.raw`C:\Program Files (x86)\Microsoft\Edge\Application\msedge.exe` }],
  ["OPR/", { name: "Opera" }],
  ["Firefox/", { name: "Firefox", file: String.raw`C:\Program Files\Mozilla Firefox\firefox.exe` }],
  ["Chrome/", { name: "Google Chrome", file: String.raw`C:\Program Files\Google\Chrome\Application\chrome.exe` }],
];

export const browserProgram = (agent: string): BrowserProgram | undefined =>
  programs.find(([mark]) => agent.includes(mark))?.[1];

export function gpuBannerState(browser: GpuBrowser, nowMs = Date.now(), store = pageStore): GpuBannerState | undefined {
  // Elsewhere, nobody asks the chip for its name.
  if (!isWindowsBrowser(browser.agent)) return undefined;
  const { renderer } = browser;
  const start = guideStart(store.get(startKey));
  const integrated = isIntegratedGpu(renderer);
  if (start && renderer) {
    if (!integrated && renderer !== start.renderer) return "done";
    if (integrated && nowMs - start.at > followedMs) return "still";
  }
  return integrated && store.get(closedKey) !== "1" ? "hint" : undefined;
}

export function rememberGuideStart({ renderer }: GpuBrowser, nowMs = Date.now(), store = pageStore): void {
  store.set(startKey, JSON.stringify({ renderer, at: nowMs } satisfies GuideStart));
}

/** The rider has read the banner, and doesn't see it again. */
export function closeGpuHint(store = pageStore): void {
  store.set(startKey, null);
  store.set(closedKey, "1");
}

function guideStart(stored: string | null): GuideStart | undefined {
  const { renderer, at } = (parseJson(stored) ?? {}) as Partial<GuideStart>;
  return typeof renderer === "string" && typeof at === "number" ? { renderer, at } : undefined;
}
