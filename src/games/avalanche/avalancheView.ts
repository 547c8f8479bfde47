import { smoothUnit } from "../../core/easing";
import { clamp, fract } from "../../core/numbers";
import { hudUnit } from "../kit/text";
import { avalancheGap, type AvalancheState } from "./avalancheState";

/** The climb is drawn so much steeper than it is. */
export const verticalExaggeration = 2.6;

/** Where things of the course are on screen, in pixels. */
export interface AvalancheView {
  /** Unit of the display. */
  u: number;
  /** Pixels per metre. */
  ppm: number;
  riderX: number;
  /** Height of the road below the rider, once the camera has followed. */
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

/** How much of the picture the avalanche takes: 0 from 70 m on. */
export const avalancheThreat = (state: Pick<AvalancheState, "avStarted" | "result" | "x" | "avX">): number =>
  state.avStarted && state.result !== "summit" ? clamp(1 - avalancheGap(state) / 70, 0, 1) : 0;

/** 0 from 28 m on, 1 up to 6 m. */
export const avalancheDanger = (gapM: number): number => smoothUnit((28 - gapM) / 22);

const beat = (phase: number, at: number) => Math.exp(-((phase - at) ** 2) / 0.0025);

/** A strong and a weak beat in each cycle. */
export function heartbeatPulse(cycles: number): number {
  const phase = fract(cycles);
  return beat(phase, 0.02) + 0.6 * beat(phase, 0.2);
}
