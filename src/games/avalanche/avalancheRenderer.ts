import { clamp } from "../../core/numbers";
import { drawFloatingTexts } from "../kit/floatingTexts";
import { horizontalFade, type Ctx } from "../kit/paint";
import { withDisplay } from "../kit/sprites";
import type { GameRenderer, GameView } from "../records";
import { avalancheBackdrop } from "./art/avalancheBackdrop";
import { drawObstacle, drawPickup } from "./art/roadThings";
import type { AvalancheState } from "./avalancheState";
import { heartbeatPulse } from "./avalancheView";
import { drawAvalancheHud } from "./scene/avalancheHud";
import { createAvalancheHud } from "./scene/hudTexts";
import {
  advanceScene,
  createAvalancheScene,
  screenX,
  screenY,
  shakeOffset,
  type AvalancheScene,
} from "./scene/avalancheScene";
import { playChase } from "./scene/chaseSound";
import { drawDebris, moveDebris } from "./scene/debris";
import { celebrateRecord, playAvalancheEvent } from "./scene/effects";
import { drawAvalancheFront } from "./scene/front";
import { drawGapBadge, drawHopPrompt, drawSummitBanner } from "./scene/prompts";
import { drawRider } from "./scene/riderOnRoad";
import { drawGradeSigns, drawPosts, drawRoad, drawSparkles, drawTrail, fillGround, surveyRoad } from "./scene/road";
import { drawDownhillPines, drawUphillPines } from "./scene/roadsidePines";
import { drawSlope } from "./scene/slope";
import { drawWorldParticles, throwSnow } from "./scene/snowSpray";
import { drawSummitHut, drawSummitLine } from "./scene/summit";
import { drawDistance, drawNearBanks, drawNearSnow, drawSnowfall, drawSpeedLines } from "./scene/weather";

/** Draws one run of the game and plays its sounds. */
export function createAvalancheRenderer(): GameRenderer<AvalancheState> {
  const scene = createAvalancheScene();
  const hud = createAvalancheHud();
  /**
   * Arguments of the current frame for `drawTexts` and `drawDisplay`: new closures in each frame would leave garbage.
   */
  let now: { ctx: Ctx; state: AvalancheState; view: GameView } | undefined;
  const mapX = (x: number) => scene.riderX + x * scene.ppm;
  const mapY = (y: number) => scene.anchorY - y * scene.ppm;

  return {
    prepare: (canvas, budgetMs) => avalancheBackdrop.prepare(canvas, budgetMs),
    event(event, state) {
      playAvalancheEvent(scene, event, state);
    },
    draw(ctx, state, view) {
      if (now?.ctx !== ctx || now.view !== view || now.state !== state) now = { ctx, state, view };
      advanceScene(scene, state, view);
      if (scene.isLive && !scene.isRecordShown && view.best !== null && view.best > 0 && state.score > view.best)
        celebrateRecord(scene, state);
      moveDebris(scene);

      ctx.save();
      ctx.translate(shakeOffset(scene, state, 0), shakeOffset(scene, state, 1));
      drawWorld(ctx, scene, state);
      if (scene.texts.list.length > 0) withDisplay(ctx, drawTexts);
      ctx.restore();
      drawLens(ctx, scene, state);
      if (!view.preview) withDisplay(ctx, drawDisplay);
      if (scene.isLive) playChase(scene, state);
    },
  };

  function drawTexts(): void {
    if (now) drawFloatingTexts(now.ctx, scene.texts, mapX, mapY, scene.u);
  }

  function drawDisplay(): void {
    if (!now) return;
    const {
      ctx,
      state,
      view: { phase },
    } = now;
    if (phase !== "intro" && phase !== "result") drawGapBadge(ctx, scene, hud, state);
    if (phase === "play" || phase === "countdown") drawHopPrompt(ctx, scene, hud, state);
    if (state.result === "summit") drawSummitBanner(ctx, scene, hud, state);
    if (phase !== "intro") drawAvalancheHud(ctx, scene, hud, state);
  }
}

/** Draws the world back to front, from the sky to the snow close to the camera. */
function drawWorld(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  drawDistance(ctx, scene);
  drawSnowfall(ctx, scene, state);
  surveyRoad(scene, state);
  fillGround(ctx, scene);
  drawSlope(ctx, scene, state);
  drawSparkles(ctx, scene, state);
  drawUphillPines(ctx, scene, state);
  drawSummitHut(ctx, scene, state);
  drawRoad(ctx, scene, state);
  drawTrail(ctx, scene, state);
  drawDownhillPines(ctx, scene, state);
  drawPosts(ctx, scene, state);
  drawGradeSigns(ctx, scene, state);
  drawSummitLine(ctx, scene, state);
  drawRoadThings(ctx, scene, state);
  drawRider(ctx, scene, state);
  drawAvalancheFront(ctx, scene, state);
  drawDebris(ctx, scene, state);
  drawNearBanks(ctx, scene);
  drawWorldParticles(ctx, scene, state);
  throwSnow(scene, state);
}

function drawRoadThings(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const { ppm, time, backdrop, toM, isIntro } = scene;
  // Behind the intro and on preview tiles nothing is picked up, so items that the rider has passed are left out.
  const fromM = isIntro ? scene.x : scene.fromM;
  for (const obstacle of state.obstacles) {
    if (backdrop && obstacle.x > scene.fromM && obstacle.x < toM)
      drawObstacle(
        ctx,
        obstacle,
        screenX(scene, obstacle.x),
        screenY(scene, state, obstacle.x) + 1,
        ppm,
        backdrop.obstacles,
        obstacle.x === scene.crashAtM ? scene.crashT : 9,
      );
  }
  for (const pickup of state.pickups) {
    const { x, high, taken } = pickup;
    if (!taken && x > fromM && x < toM)
      drawPickup(
        ctx,
        pickup,
        screenX(scene, x),
        screenY(scene, state, x) - (high ? 2.1 : 0.7) * ppm,
        ppm,
        time,
        backdrop,
      );
  }
}

/**
 * Draws what covers the whole picture: snow close to the camera, speed lines, shadow, vignettes and flashes of light.
 */
function drawLens(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const { w, h, ppm, backdrop, threat, danger, calm, riderX, anchorY, glow, crashT } = scene;
  drawNearSnow(ctx, scene, state);
  drawSpeedLines(ctx, scene, state);
  if (threat > 0.05) drawAvalancheShadow(ctx, scene);
  if (backdrop) {
    ctx.drawImage(backdrop.vignette.image, 0, 0, w, h);
    if (danger > 0) {
      ctx.globalAlpha = clamp(danger * (0.22 + 0.4 * (calm ? 0.5 : heartbeatPulse(scene.heart))), 0, 0.7);
      ctx.drawImage(backdrop.redVignette.image, 0, 0, w, h);
      ctx.globalAlpha = 1;
    }
    if (crashT < 0.5) {
      ctx.globalAlpha = (calm ? 0.4 : 0.9) * (1 - crashT / 0.5);
      ctx.drawImage(backdrop.redVignette.image, 0, 0, w, h);
      ctx.globalAlpha = 1;
    }
  }
  // When the rider is caught, the picture turns white; once the run is over, the snow shows through again.
  if (state.result === "caught") scene.flash = Math.max(scene.flash, state.over ? 0.4 : clamp(0.9 * state.endT, 0, 1));
  if (scene.flash > 0) {
    ctx.globalAlpha = scene.flash * (calm ? 0.7 : 1);
    ctx.fillStyle = "#ffffff";
    ctx.fillRect(0, 0, w, h);
  }
  if (glow > 0 && backdrop) {
    const size = 1.8 * Math.max(w, h);
    ctx.globalAlpha = glow * (calm ? 0.4 : 1);
    ctx.globalCompositeOperation = "lighter";
    ctx.drawImage(backdrop.sunGlow.image, riderX - size / 2, anchorY - 2 * ppm - size / 2, size, size);
    ctx.globalCompositeOperation = "source-over";
  }
  ctx.globalAlpha = 1;
}

let shade: { ctx: Ctx; fill: CanvasGradient } | undefined;

function shadeOf(ctx: Ctx): CanvasGradient {
  if (shade?.ctx !== ctx)
    shade = {
      ctx,
      fill: horizontalFade(ctx, 0, 1, [
        [0, "rgba(24,30,58,0)"],
        [0.16, "rgba(24,30,58,0.4)"],
        [1, "rgba(24,30,58,0)"],
      ]),
    };
  return shade.fill;
}

/** Draws the shadow that the avalanche casts on the way ahead of it; the snow itself stays in the sun. */
function drawAvalancheShadow(ctx: Ctx, { h, ppm, frontX, threat }: AvalancheScene): void {
  ctx.save();
  ctx.translate(frontX - 1.9 * ppm, 0);
  ctx.scale(11 * ppm, 1);
  ctx.globalAlpha = threat;
  ctx.fillStyle = shadeOf(ctx);
  ctx.fillRect(0, 0, 1, h);
  ctx.restore();
}
