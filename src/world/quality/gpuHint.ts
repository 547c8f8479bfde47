import { parseJson } from "../../core/json";
import { pageStore } from "../../core/storage";
import { cleanRendererName } from "./gpuName";
import { probeGraphics } from "./probeGraphics";

/** Browser and graphics chip that show the page. */
export interface GpuBrowser {
  readonly agent: string;
  readonly renderer: string;
}

export interface BrowserProgram {
  name: string;
  file?: string;
}

/** Graphics chip in use when the rider opened the guide to choosing another, and the time in milliseconds. */
interface GuideStart {
  renderer: string;
  at: number;
}

/** What the banner says: offers help, says that it didn't work, or that it did. */
export type GpuBannerState = "hint" | "still" | "done";

const closedKey = "tarnwell.gpuHint.closed";
const startKey = "tarnwell.gpuGuide.start";
/** Least time in which anybody can follow the guide and start the browser again, in milliseconds. */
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

/** Whether this is a graphics chip built into the processor. Laptops may have a strong one beside it. */
export function isIntegratedGpu(renderer: string): boolean {
  const name = cleanRendererName(renderer);
  return /intel/i.test(name) ? !/\barc (pro )?[ab]\d/i.test(name) : /radeon *(graphics|vega|\d{3}m)/i.test(name);
}

/**
 * Whether this is a browser on Windows. The desktop program (Electron) isn't one: it chooses the strong chip itself.
 */
const isWindowsBrowser = (agent: string): boolean => agent.includes("Windows") && !agent.includes("Electron");

export const canSwitchGpu = ({ agent, renderer }: GpuBrowser): boolean =>
  isWindowsBrowser(agent) && isIntegratedGpu(renderer);

/** Browsers by their mark in the user agent. Most also name others there, so the first that fits counts. */
const programs: readonly (readonly [mark: string, program: BrowserProgram])[] = [
  ["Edg/", { name: "Microsoft Edge", file: String.raw`C:\Program Files (x86)\Microsoft\Edge\Application\msedge.exe` }],
  ["OPR/", { name: "Opera" }],
  ["Firefox/", { name: "Firefox", file: String.raw`C:\Program Files\Mozilla Firefox\firefox.exe` }],
  ["Chrome/", { name: "Google Chrome", file: String.raw`C:\Program Files\Google\Chrome\Application\chrome.exe` }],
];

export const browserProgram = (agent: string): BrowserProgram | undefined =>
  programs.find(([mark]) => agent.includes(mark))?.[1];

export function gpuBannerState(browser: GpuBrowser, nowMs = Date.now(), store = pageStore): GpuBannerState | undefined {
  // Other systems leave here, before the graphics chip is asked for its name.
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

/** Hides the banner for good, once the rider has read it. */
export function closeGpuHint(store = pageStore): void {
  store.set(startKey, null);
  store.set(closedKey, "1");
}

function guideStart(stored: string | null): GuideStart | undefined {
  const { renderer, at } = (parseJson(stored) ?? {}) as Partial<GuideStart>;
  return typeof renderer === "string" && typeof at === "number" ? { renderer, at } : undefined;
}
