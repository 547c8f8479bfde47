import type { Unsubscribe } from "../emitter";
import { saveSettings, type AppSettings } from "../settings";

/** What the trainer hub needs of the page around it. */
export interface HubPage {
  /** Wall clock in ms. */
  readonly wallMs: () => number;
  /** Milliseconds on a clock that never jumps, unlike the wall clock. */
  readonly steadyMs: () => number;
  readonly isHidden: () => boolean;
  readonly onVisibility: (handler: () => void) => Unsubscribe;
  readonly onNextFrame: (run: () => void) => void;
  readonly saveSettings: (settings: AppSettings) => void;
}

/** Also runs where there is no page, as in Node. */
export const hubPage: HubPage = {
  wallMs: () => Date.now(),
  steadyMs: () => performance.now(),
  isHidden: () => globalThis.document?.visibilityState === "hidden",
  onVisibility(handler) {
    const page = globalThis.document;
    page?.addEventListener("visibilitychange", handler);
    return () => page?.removeEventListener("visibilitychange", handler);
  },
  onNextFrame(run) {
    if ("requestAnimationFrame" in globalThis) requestAnimationFrame(run);
    else setTimeout(run, 16);
  },
  saveSettings,
};
