import { clamp } from "../../../../core/numbers";
import { translate } from "../../../../i18n/translate";
import { hudPalette } from "../../../kit/palette";
import type { GameView } from "../../../records";
import { gameSound } from "../../../sound/gameSound";
import { heatDistance, startLightCount, type SprintState } from "../../sprintState";
import { celebrateRecord, showText } from "./sprintEvents";
import { isRacing, leftM, type SprintScene } from "./sprintScene";

/**
 * Announces what the rules have no event for, by comparing this frame with the one before: a slipstream, the last 200
 * m, a record.
 */
export function noticeMoments(
  scene: SprintScene,
  state: SprintState,
  { best }: Pick<GameView, "best">,
  isLive: boolean,
): void {
  const { draft } = state.racers[0];
  const left = leftM(scene, state);
  if (isRacing(state)) {
    if (draft > 0.08 && scene.lastDraft <= 0.08 && scene.draftTextS <= 0) {
      showText(scene, translate("Windschatten"), hudPalette.tealHi, 0.85, 1);
      scene.draftTextS = 4;
    }
    if (left <= 200 && scene.lastLeftM > 200 && heatDistance(state) > 200) {
      showText(scene, translate("Letzte 200 m"), hudPalette.gold, 1.1, 1.3);
      if (isLive) gameSound.beep(false);
    }
  }
  scene.lastDraft = draft;
  scene.lastLeftM = left;
  if (!scene.isRecordShown && best !== null && best > 0 && state.score > best) celebrateRecord(scene, isLive);
}

/** Plays sounds that go on, such as the wind, or follow the picture, such as the start lights and the crowd. */
export function playTrack(scene: SprintScene, state: SprintState): void {
  const { excitement } = scene;
  const lights = startLightCount(state);
  if (lights > scene.lastLights) gameSound.beep(false);
  scene.lastLights = lights;
  const { v, draft } = state.racers[0];
  gameSound.loop("wind", clamp(v / 16, 0, 1) * (1 - 1.6 * draft), 500 + 60 * v);
  if (excitement <= 0.05) return;
  scene.cheerS -= scene.dt;
  if (scene.cheerS > 0) return;
  scene.cheerS = 0.12 + 0.15 * Math.random();
  gameSound.noiseHit({
    type: "bandpass",
    q: 1.4,
    freq: 900 + 1600 * Math.random(),
    dur: 0.35 + 0.3 * Math.random(),
    gain: 0.05 + 0.12 * excitement,
    attack: 0.08,
  });
}
