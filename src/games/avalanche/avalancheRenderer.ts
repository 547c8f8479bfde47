import type { GameRenderer } from "../records";
import type { AvalancheState } from "./avalancheState";

export function createAvalancheRenderer(): GameRenderer<AvalancheState> {
  return { draw() {}, event() {} };
}
