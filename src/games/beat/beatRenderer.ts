import { hash01 } from "../kit/numbers";
import { drawFloatingTexts } from "../kit/floatingTexts";
import type { Ctx } from "../kit/paint";
import { withDisplay } from "../kit/sprites";
import type { GameRenderer, GameView } from "../records";
import { gameSound, type GameSound } from "../sound/gameSound";
import { beatBackdrop, type BeatArt, type BeatWorld } from "./art/beatBackdrop";
import { beatColours } from "./art/beatThemes";
import { beatShapes, drawBeatParticles } from "./art/shards";
import { celebrateRecord, launchRockets, onBeatEvent } from "./beatEvents";
import { depthY, roadX, type BeatLayout } from "./beatLayout";
import { beatConstants } from "./beatLevels";
import { createScene, updateScene, type BeatScene } from "./beatScene";
import type { BeatState } from "./beatState";
import { drawFeverStreaks, drawFlames } from "./frame/fever";
import { drawFinalScore, drawFinishGate } from "./frame/finish";
import { drawHitLine } from "./frame/hitLine";
import { drawNotes } from "./frame/notes";
import { drawRiderOnRoad } from "./frame/rider";
import { drawLanes } from "./frame/road";
import { drawRocks } from "./frame/rocks";
import { drawSunGlow } from "./frame/sun";
import { drawEqTowers } from "./frame/towers";
import { drawVerdicts } from "./frame/verdicts";
import { drawBeatHud } from "./hud/beatHud";
import { drawFeverBanner } from "./hud/feverMeter";
import { BeatMusicPlanner } from "./music/backingTrack";

export function createBeatRenderer(sound: GameSound = gameSound): GameRenderer<BeatState> {
  const scene = createScene();
  const music = new BeatMusicPlanner(sound);
  return {
    draw(ctx, state, view) {
      updateScene(scene, state, view);
      listen(scene, state, view, sound, music);
      if (state.over && !view.calm) launchRockets(scene, view.dt);
      drawBeatFrame(ctx, scene, state, view);
    },
    event: (event, state) => onBeatEvent(scene, sound, event, state),
    prepare: (canvas, budgetMs) => beatBackdrop.prepare(canvas, budgetMs),
  };
}

/** Plays the sounds that follow from time and score, not from events: the music, a lost combo, a new record. */
function listen(
  scene: BeatScene,
  state: BeatState,
  { preview, phase, dt, aheadS, best }: GameView,
  sound: GameSound,
  music: BeatMusicPlanner,
): void {
  if (scene.lastCombo >= beatConstants.proudCombo && state.combo < scene.lastCombo)
    sound.tone(110, { to: 55, type: "sawtooth", dur: 0.5, gain: 0.08, lp: 700 });
  scene.lastCombo = state.combo;
  const isPlaying = !preview && phase === "play" && !state.over;
  if (!isPlaying) {
    music.reset();
    return;
  }
  music.plan(state, aheadS, dt);
  if (!scene.isRecord && best !== null && best > 0 && state.score > best) celebrateRecord(scene, sound);
}

function drawBeatFrame(ctx: Ctx, scene: BeatScene, state: BeatState, view: GameView): void {
  const {
    layout: { w, h, u, hu },
    calm,
    time,
    jitter,
  } = scene;
  const shake = calm ? 0 : 1.5 * u * scene.shake;
  const shakeX = (hash01(61 * time) - 0.5) * shake;
  const shakeY = (hash01(53 * time + 1) - 0.5) * shake;
  const trembles = jitter > 0 ? Math.sin(70 * time) * jitter * 0.6 * u : 0;
  ctx.translate(shakeX, shakeY);
  drawBackdrop(ctx, scene, state);
  ctx.translate(trembles, 0);
  drawRocks(ctx, scene, state);
  drawLanes(ctx, scene, state);
  drawEqTowers(ctx, scene, state);
  drawFlames(ctx, scene, state);
  drawFinishGate(ctx, scene, state);
  if (state.feverT > 0) drawFeverStreaks(ctx, scene);
  if (scene.texts.list.length > 0)
    drawFloatingTexts(
      ctx,
      scene.texts,
      (x) => x * w,
      (y) => y * h,
      hu,
    );
  if (scene.banner > 0 && !view.preview) drawFeverBanner(ctx, scene);
  drawNotes(ctx, scene, state);
  if (!state.over) drawHitLine(ctx, scene, state);
  drawVerdicts(ctx, scene);
  ctx.translate(-trembles, 0);
  if (state.feverT > 0 && !calm) addSparks(scene);
  drawBeatParticles(ctx, scene.particles);
  ctx.translate(-shakeX, -shakeY);
  drawOverlays(ctx, scene, state);
  if (state.over) drawFinalScore(ctx, scene, state);
  const leaves = calm ? Math.ceil(scene.overS) : scene.overS / 0.45;
  if (view.preview || view.phase === "intro" || w < 14 * hu || h < 12 * hu || leaves >= 1) return;
  // After the song the display slides up and out of the picture, to make way for the finish.
  const up = Math.round(leaves * leaves * h);
  ctx.translate(0, -up);
  withDisplay(ctx, () => drawBeatHud(ctx, scene, state));
  ctx.translate(0, up);
}

function drawBackdrop(ctx: Ctx, scene: BeatScene, state: BeatState): void {
  const {
    layout: { w, h, hy, u },
    art,
    theme,
    calm,
    shake,
  } = scene;
  // The backdrop is drawn larger while it shakes, so that its edges stay out of sight.
  const more = calm ? 0 : Math.ceil(0.75 * u * shake);
  if (art) drawWorld(ctx, scene, art, drawSky, more);
  else {
    ctx.fillStyle = theme.sky[2][1];
    ctx.fillRect(-more, -more, w + 2 * more, hy + 2 + more);
  }
  drawSunGlow(ctx, scene, state);
  ctx.fillStyle = theme.groundNear;
  ctx.fillRect(-more, hy, w + 2 * more, h - hy + more);
  if (art) drawWorld(ctx, scene, art, drawGround, more);
  drawRiderOnRoad(ctx, scene);
}

/** Draws a part of the backdrop. During the fever, another version of it fades in over the usual one. */
function drawWorld(ctx: Ctx, { layout, fever }: BeatScene, art: BeatArt, drawPart: typeof drawSky, more: number): void {
  if (fever < 0.99) drawPart(ctx, layout, art.world, more);
  if (fever < 0.01) return;
  ctx.globalAlpha = fever < 0.99 ? fever : 1;
  drawPart(ctx, layout, art.feverWorld, more);
  ctx.globalAlpha = 1;
}

/**
 * Draws the sky so large that it covers all above the horizon, also on a screen that was turned in the middle of a
 * song.
 */
function drawSky(ctx: Ctx, { w, hy }: BeatLayout, { sky }: BeatWorld, more: number): void {
  const k = Math.max((w + 2 * more) / sky.w, (hy + 2 + more) / sky.h);
  ctx.drawImage(sky.image, (w - k * sky.w) / 2, Math.ceil(hy + 2 - k * sky.h), k * sky.w, k * sky.h);
}

/**
 * Draws the ground so that its painted road lies exactly below the lanes. If the screen has become wider, the outermost
 * columns of pixels are stretched to its edges.
 */
function drawGround(
  ctx: Ctx,
  { cx, w, hy, hitY, half }: BeatLayout,
  { ground: { image, w: paintedW, h: paintedH }, layout: painted }: BeatWorld,
  more: number,
): void {
  const wide = (paintedW * half) / painted.half + 2 * more;
  const tall = (paintedH * (hitY - hy)) / (painted.hitY - painted.hy) + more;
  const left = cx - wide / 2;
  if (left > -more) {
    ctx.drawImage(image, 0, 0, 1, image.height, -more, hy, left + more + 1, tall);
    ctx.drawImage(image, image.width - 1, 0, 1, image.height, left + wide - 1, hy, w + more - left - wide + 1, tall);
  }
  ctx.drawImage(image, left, hy, wide, tall);
}

const sparkColours = [beatColours.gold, beatColours.coral, beatColours.off];

/**
 * Throws sparks off the road's edges, towards the viewer. There are so many that they are added directly, without
 * creating options for a burst.
 */
function addSparks({ layout, random, particles }: BeatScene): void {
  const { u } = layout;
  for (let i = 0; i < 2; i++) {
    const side = random() < 0.5 ? -1 : 1;
    const angle = Math.PI / 2 + 0.5 * side + 0.3 * (random() - 0.5);
    const speed = 18 * u * (0.35 + 0.65 * random());
    const life = 0.6 * (0.6 + 0.4 * random());
    particles.add({
      x: roadX(layout, side, 0.6),
      y: depthY(layout, 0.6),
      vx: Math.cos(angle) * speed,
      vy: Math.sin(angle) * speed,
      life,
      max: life,
      size: 0.35 * u * (0.6 + 0.6 * random()),
      color: sparkColours[Math.floor(3 * random())],
      gravity: 0,
      drag: 0.5,
      shape: beatShapes.shard,
    });
  }
}

function drawOverlays(
  ctx: Ctx,
  { layout: { w, h }, desaturation, art, pulse, flash, flashColour }: BeatScene,
  { feverT }: BeatState,
): void {
  if (desaturation > 0) {
    ctx.globalCompositeOperation = "saturation";
    ctx.globalAlpha = (0.75 * desaturation) / 0.4;
    ctx.fillStyle = "#808080";
    ctx.fillRect(0, 0, w, h);
    ctx.globalCompositeOperation = "source-over";
  }
  if (feverT > 0 && art) {
    ctx.globalCompositeOperation = "lighter";
    ctx.globalAlpha = 0.2 + 0.14 * pulse;
    ctx.drawImage(art.fever.image, 0, 0, w, h);
    ctx.globalCompositeOperation = "source-over";
  }
  if (flash > 0) {
    ctx.globalAlpha = 0.35 * flash;
    ctx.fillStyle = flashColour;
    ctx.fillRect(0, 0, w, h);
  }
  ctx.globalAlpha = 1;
}
