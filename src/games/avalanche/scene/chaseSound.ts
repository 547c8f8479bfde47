import { clamp } from "../../../core/numbers";
import { gameSound } from "../../sound/gameSound";
import { avalancheGap, type AvalancheState } from "../avalancheState";
import { avalancheDanger } from "../avalancheView";
import type { AvalancheScene } from "./avalancheScene";

/**
 * Plays the sounds of the chase. They tell how near the avalanche is: its rumble gets louder and brighter, then a
 * heartbeat joins in.
 */
export function playChase(scene: AvalancheScene, state: AvalancheState): void {
  const { threat } = scene;
  const isRolling = state.avStarted && state.freezeT <= 0 && !state.result;
  gameSound.loop("rumble", isRolling ? 0.2 + 0.8 * threat : 0, 140 + 420 * threat);
  gameSound.loop(
    "wind",
    state.result ? 0 : 0.8 * clamp(state.v / 14, 0, 1) + (state.windT > 0 ? 0.3 : 0),
    500 + 70 * state.v,
  );
  beatHeart(scene, isRolling ? avalancheDanger(Math.max(0, avalancheGap(state))) : 0);
}

/** Plays a strong and a weak beat in each cycle of the heart. */
function beatHeart(scene: AvalancheScene, fear: number): void {
  const cycle = Math.floor(scene.heart);
  const half = 2 * cycle + (scene.heart - cycle >= 0.2 ? 1 : 0);
  const isNew = half !== scene.heartHalves && scene.heartHalves >= 0;
  scene.heartHalves = half;
  if (!isNew || fear <= 0.3) return;
  const isStrong = half % 2 === 0;
  gameSound.tone(isStrong ? 62 : 54, {
    dur: 0.16,
    type: "sine",
    gain: (isStrong ? 0.32 : 0.2) * fear,
    to: 36,
    verb: 0,
  });
}
