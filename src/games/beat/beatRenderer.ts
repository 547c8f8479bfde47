import type { GameRenderer } from "../records";
import type { BeatState } from "./beatState";

export function createBeatRenderer(): GameRenderer<BeatState> {
  return { draw() {}, event() {} };
}
