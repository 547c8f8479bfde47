import { smoothUnit } from "../../core/easing";
import { clamp, fract } from "../../core/numbers";
import { hudUnit } from "../kit/text";
import { avalancheGap, type AvalancheState } from "./avalancheState";

/** How many times steeper the climb is drawn than it is. */
export const verticalExaggeration = 2.6;

/** Scale and position of the course on the screen, in pixels. */
export interface AvalancheView {
  /** Unit for the sizes of texts and effects; it grows with the picture. */
  u: number;
  /** Pixels per metre. */
  ppm: number;
  riderX: number;
  /** Screen y of the road below the rider, once the camera has caught up with them. */
  anchorY: number;
}

/** Pixels per metre before the camera moves closer or further away. */
export const avalancheMetresScale = (w: number, h: number): number => Math.min(h / 8.8, w / (w > h ? 13.5 : 7));

export function avalancheView(w: number, h: number, zoom: number, riderShare: number, out: AvalancheView): void {
  out.u = hudUnit(w, h);
  out.ppm = avalancheMetresScale(w, h) * zoom;
  out.riderX = w * riderShare;
  out.anchorY = (w > h ? 0.64 : 0.68) * h;
}

/** How large the avalanche looms in the picture, 0 to 1; 0 if it is at least 70 m away. */
export const avalancheThreat = (state: Pick<AvalancheState, "avStarted" | "result" | "x" | "avX">): number =>
  state.avStarted && state.result !== "summit" ? clamp(1 - avalancheGap(state) / 70, 0, 1) : 0;

/** Danger for the rider, from 0 with the avalanche 28 m away or more to 1 at 6 m or less. */
export const avalancheDanger = (gapM: number): number => smoothUnit((28 - gapM) / 22);

const beat = (phase: number, at: number) => Math.exp(-((phase - at) ** 2) / 0.0025);

/** Strength of the heartbeat at this moment. Each cycle has a strong and a weak beat. */
export function heartbeatPulse(cycles: number): number {
  const phase = fract(cycles);
  return beat(phase, 0.02) + 0.6 * beat(phase, 0.2);
}
