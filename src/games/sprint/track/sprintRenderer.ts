import { clamp } from "../../../core/numbers";
import { drawFloatingTexts } from "../../kit/floatingTexts";
import type { Ctx } from "../../kit/paint";
import { drawSprite } from "../../kit/sprites";
import type { GameRenderer, GameView } from "../../records";
import { drawSprintDisplay } from "../hud/sprintDisplay";
import { heatDistance, type SprintState } from "../sprintState";
import { sprintBackdrop } from "./art/sprintBackdrop";
import { drawSpeedLines } from "./scene/drawAir";
import { pieceM } from "./scene/drawBarriers";
import { drawSpectators } from "./scene/drawCrowd";
import { crowdLevel } from "./scene/crowdPlaces";
import { drawRacers } from "./scene/drawRacers";
import { drawSky } from "./scene/drawGround";
import { drawRoad } from "./scene/drawRoad";
import { drawRoadside } from "./scene/drawRoadside";
import { drawDistanceArches, drawDistanceBoards } from "./scene/drawTrackside";
import { noticeMoments, playTrack } from "./scene/raceMoments";
import { playSprintEvent } from "./scene/sprintEvents";
import { advanceScene, createSprintScene, isRacing, leftM, shakeOffset, type SprintScene } from "./scene/sprintScene";
import { drawConfetti, drawSparks, throwSparks } from "./scene/wheelSparks";

/** Draws one run of the game and plays its sounds. */
export function createSprintRenderer(): GameRenderer<SprintState> {
  const scene = createSprintScene();
  const mapX = (x: number) => x * scene.w;
  const mapY = (y: number) => y * scene.h;
  let ctx: Ctx;
  const drawTexts = () => {
    if (scene.texts.list.length > 0) drawFloatingTexts(ctx, scene.texts, mapX, mapY, scene.u);
  };
  return {
    prepare: (canvas, budgetMs) => sprintBackdrop.prepare(canvas, budgetMs),
    event(event, state) {
      playSprintEvent(scene, event, state);
    },
    draw(target, state, view) {
      ctx = target;
      const isLive = !view.preview && view.phase === "play";
      advanceScene(scene, state, view);
      noticeMoments(scene, state, view, isLive);
      scene.excitement = excitementOf(scene, state);
      ctx.save();
      ctx.translate(shakeOffset(scene, state, 61, 0), shakeOffset(scene, state, 53, 1));
      drawWorld(ctx, scene, state);
      ctx.restore();
      drawOverlays(ctx, scene, state, view);
      drawSprintDisplay(ctx, scene.display, state, view, scene.camera.lat, drawTexts);
      if (isLive) playTrack(scene, state);
    },
  };
}

function excitementOf({ at, order }: SprintScene, state: SprintState): number {
  if (state.phase === "between") return clamp(1 - state.phaseT / 4, 0, 1);
  return state.phase === "race" ? crowdLevel(heatDistance(state) - at[order[0]]) : 0;
}

/** Metres ahead at which a layer of air lies over the horizon: the further away something is, the more it fades. */
const airM = [110, 55, 26];

function drawLand(ctx: Ctx, scene: SprintScene, state: SprintState): void {
  const { camera, slice, pictures, w, h } = scene;
  slice.farM = Infinity;
  for (let i = 0; i <= airM.length; i++) {
    const isLast = i === airM.length;
    // Each slice ends at a post, so that no barrier is cut where it shows.
    slice.nearM = isLast ? camera.near : Math.ceil((camera.x + airM[i]) / pieceM) * pieceM;
    drawRoadside(ctx, scene);
    drawSpectators(ctx, scene, state);
    slice.farM = slice.nearM;
    if (isLast || !pictures) continue;
    ctx.globalAlpha = 0.42;
    drawSprite(ctx, pictures.haze, -16, camera.hy - 0.07 * h, w + 32, 0.17 * h);
    ctx.globalAlpha = 1;
  }
}

function drawWorld(ctx: Ctx, scene: SprintScene, state: SprintState): void {
  drawSky(ctx, scene);
  drawRoad(ctx, scene, state);
  drawLand(ctx, scene, state);
  drawDistanceArches(ctx, scene, state);
  drawDistanceBoards(ctx, scene, state);
  drawRacers(ctx, scene, state);
  throwSparks(scene, state);
  drawSparks(ctx, scene);
  drawSpeedLines(ctx, scene, state);
}

function drawOverlays(ctx: Ctx, scene: SprintScene, state: SprintState, { preview }: GameView): void {
  const { pictures, w, h, goS, calm, flash } = scene;
  if (pictures) {
    drawSprite(ctx, pictures.vignette, 0, 0, w, h);
    // A second vignette narrows the view towards the line.
    const focus = isRacing(state) && !preview ? 0.55 * clamp((150 - leftM(scene, state)) / 130, 0, 1) : 0;
    if (focus > 0) {
      ctx.globalAlpha = focus;
      drawSprite(ctx, pictures.vignette, 0, 0, w, h);
    }
  }
  if (state.phase === "lights" && !preview) wash(ctx, scene, "rgb(6,8,14)", 0.2 * clamp(state.phaseT / 1.2, 0, 1));
  if (goS < 0.5 && !calm) wash(ctx, scene, "rgb(62,224,138)", 0.2 * (1 - goS / 0.5));
  ctx.globalAlpha = 1;
  drawConfetti(ctx, scene);
  wash(ctx, scene, "#ffffff", flash * (calm ? 0.15 : 0.5));
  ctx.globalAlpha = 1;
}

function wash(ctx: Ctx, { w, h }: SprintScene, colour: string, alpha: number): void {
  if (alpha <= 0) return;
  ctx.globalAlpha = alpha;
  ctx.fillStyle = colour;
  ctx.fillRect(0, 0, w, h);
}
