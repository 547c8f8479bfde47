import type { Unsubscribe } from "../../core/emitter";
import { prefersReducedMotion } from "../../ui/reducedMotion";

/** What a ride needs of the page around it: clocks, frames, whether anybody looks, and how much may move. */
export interface RidePage {
  steadyMs: () => number;
  wallMs: () => number;
  requestFrame: (run: (stampMs: number) => void) => number;
  cancelFrame: (request: number) => void;
  isHidden: () => boolean;
  onVisibility: (listener: () => void) => Unsubscribe;
  prefersReducedMotion: () => boolean;
}

export const ridePage: RidePage = {
  steadyMs: () => performance.now(),
  wallMs: () => Date.now(),
  requestFrame: (run) => requestAnimationFrame(run),
  cancelFrame: (request) => cancelAnimationFrame(request),
  isHidden: () => document.hidden,
  onVisibility: (listener) => {
    document.addEventListener("visibilitychange", listener);
    return () => document.removeEventListener("visibilitychange", listener);
  },
  prefersReducedMotion,
};
