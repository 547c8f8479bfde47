import { clamp } from "../../core/numbers";
import { drawFloatingTexts } from "../kit/floatingTexts";
import type { Ctx } from "../kit/paint";
import { hudPalette } from "../kit/palette";
import { withDisplay } from "../kit/sprites";
import { drawOutlinedText } from "../kit/text";
import type { GameCanvas, GameRenderer, GameView } from "../records";
import { gameSound } from "../sound/gameSound";
import { flightBackdrop } from "./art/flightBackdrop";
import { flightComboColour } from "./art/flightPalettes";
import { drawGlider, type GliderPose } from "./art/glider";
import { riderFtpW, ringLevel, type FlightState } from "./flightState";
import { drawNearBirds } from "./scene/birds";
import { drawAirfield } from "./scene/drawAirfield";
import { drawFront, drawLand, drawLens, drawNearClouds, drawSky } from "./scene/drawLandscape";
import {
  drawChevrons,
  drawFlashes,
  drawGuideLine,
  drawRingBacks,
  drawRingFronts,
  ringPictures,
} from "./scene/drawRings";
import { drawStorms, drawStormWarnings } from "./scene/drawStorms";
import { drawWindZones } from "./scene/drawWind";
import { celebrateRecord, playFlightEvent } from "./scene/flightEvents";
import { drawFlightHud } from "./scene/flightHud";
import { advanceScene, createFlightScene, screenX, screenY, shakeOffset, type FlightScene } from "./scene/flightScene";
import { drawWayPower, drawZoneLabels } from "./scene/hudPills";
import { createFlightHud, fitHud } from "./scene/hudPlaces";
import { drawPuffs, land } from "./scene/landing";
import { drawSmoke, drawSparks, shedSparks } from "./scene/sparks";
import { drawTrail, growTrail } from "./scene/trail";
import { findWay } from "./way";

/**
 * Height of the screen for which the game is laid out on preview tiles. Tiles are lower than any screen, so the picture
 * is scaled down and shows only what is around the glider.
 */
const tileHeight = 525;
const highestTile = 300;
const tileZoom = 1.45;

function enlarged<C extends GameCanvas>(canvas: C): C {
  const k = tileHeight / canvas.h;
  return { ...canvas, w: canvas.w * k, h: tileHeight, dpr: (canvas.dpr / k) * tileZoom };
}

/** Whether the card of the intro covers the game. Texts are then left out, since they would be taken for the card's. */
const isBehindCard = ({ phase, preview }: GameView) => phase === "intro" && !preview;

/** Draws one run of the game and plays its sounds. */
export function createFlightRenderer(mayBeOnTile = false): GameRenderer<FlightState> {
  const scene = createFlightScene();
  const hud = createFlightHud();
  const pose: GliderPose = {
    pitch: 0,
    crank: 0,
    prop: 0,
    blur: 0,
    jersey: hudPalette.orange,
    accent: hudPalette.teal,
    cheer: 0,
    dark: false,
  };
  const isOnTile = ({ h }: GameCanvas) => mayBeOnTile && h < highestTile;
  // Keeps floating texts whole, between the power band on the left and the screen's edge or the watts to ride on the
  // right.
  const mapX = (x: number) => {
    const { w, hu } = scene.layout;
    const { x: pillX, half } = hud.wayPill;
    const leftmost = 9.5 * hu;
    return clamp(screenX(scene, x), leftmost, Math.max(leftmost, (half > 0 ? pillX - half : w) - 7.5 * hu));
  };
  const mapY = (y: number) => screenY(scene, y);
  // Arguments of the current frame for `drawTexts` and `drawHud`: new closures in each frame would leave garbage.
  const now: { ctx: Ctx | null; state: FlightState | null } = { ctx: null, state: null };
  const drawTexts = () => {
    if (now.ctx) drawFloatingTexts(now.ctx, scene.texts, mapX, mapY, scene.layout.hu);
  };
  const drawHud = () => {
    if (now.ctx && now.state) drawFlightHud(now.ctx, scene, hud, now.state);
  };

  function drawPlay(ctx: Ctx, state: FlightState, view: GameView): void {
    const { way } = scene;
    const rings = ringPictures(scene, state, view.dpr);
    if (!view.preview) drawAirfield(ctx, scene, state);
    if (scene.courseAlpha === 1) drawWindZones(ctx, scene, state);
    if (!view.preview && !state.over) drawZoneLabels(ctx, scene, hud, state);
    drawRingBacks(ctx, scene, state, way.ring, rings);
    drawStorms(ctx, scene, state);
    drawGuideLine(ctx, scene, way);
    // Drawn before the glider, so that neither smoke nor sparks hide the rider.
    drawFlashes(ctx, scene, state, rings);
    drawSmoke(ctx, scene);
    drawSparks(ctx, scene);
    drawChevrons(ctx, scene, way);
    drawTrail(ctx, scene);
    drawShadow(ctx, scene);
    const isBlinking = state.invulnT > 0 && !state.over && !view.calm;
    if (!isBlinking || Math.floor(12 * view.time) % 2 === 0) {
      fillPose(pose, scene, state);
      drawGlider(ctx, scene.gliderX, scene.gliderY, scene.size, pose, scene.glider, view.dpr);
    }
    drawPuffs(ctx, scene);
    if (state.shieldT > 0) drawBubble(ctx, scene);
    drawRingFronts(ctx, scene, state, rings);
    drawWayPower(ctx, scene, hud);
    drawNearClouds(ctx, scene);
    if (scene.texts.list.length > 0 && !isBehindCard(view)) withDisplay(ctx, drawTexts);
  }

  function drawFrame(ctx: Ctx, state: FlightState, view: GameView): void {
    const dt = clamp(view.dt, 0, 0.1);
    advanceScene(scene, state, view, dt);
    fitHud(hud, scene.layout);
    if (state.over && !view.preview) land(scene, state, dt);
    growTrail(scene, state, dt);
    const isPlaying = view.phase === "play" && !view.preview;
    if (!state.over && (isPlaying || view.preview)) shedSparks(scene, state, dt);
    const hasHud = !view.preview && view.phase !== "intro" && !state.over;
    if (hasHud) findWay(state, scene.way);
    else scene.way.ring = scene.way.storm = null;
    // A record is celebrated only when no storm is ahead and the last crash is over.
    const isCalmSky = !scene.way.storm && state.invulnT <= 0;
    if (
      isPlaying &&
      isCalmSky &&
      !scene.isRecordShown &&
      view.best !== null &&
      view.best > 0 &&
      state.score > view.best
    )
      celebrateRecord(scene);
    now.ctx = ctx;
    now.state = state;

    ctx.save();
    ctx.translate(shakeOffset(scene, 0, 60), shakeOffset(scene, 3, 47));
    drawSky(ctx, scene);
    ctx.translate(scene.gliderX, scene.gliderY + scene.follow);
    ctx.scale(scene.zoom, scene.zoom);
    ctx.translate(-scene.gliderX, -scene.gliderY - scene.follow);
    drawLand(ctx, scene, state);
    drawNearBirds(ctx, scene);
    ctx.translate(0, scene.follow);
    drawPlay(ctx, state, view);
    ctx.translate(0, -scene.follow);
    drawFront(ctx, scene);
    ctx.restore();
    drawLens(ctx, scene);
    if (hasHud) {
      drawStormWarnings(ctx, scene, state);
      withDisplay(ctx, drawHud);
    }
    if (!isBehindCard(view)) drawBanner(ctx, scene, dt);
    if (isPlaying) playLoops(state);
  }

  return {
    prepare: (canvas, budgetMs) => flightBackdrop.prepare(isOnTile(canvas) ? enlarged(canvas) : canvas, budgetMs),
    event(event, state) {
      playFlightEvent(scene, event, state);
    },
    draw(ctx, state, view) {
      if (!isOnTile(view)) {
        drawFrame(ctx, state, view);
        return;
      }
      ctx.save();
      const shown = enlarged(view);
      ctx.scale((tileZoom * view.h) / tileHeight, (tileZoom * view.h) / tileHeight);
      ctx.translate(-0.1 * shown.w, -0.22 * shown.h);
      drawFrame(ctx, state, shown);
      ctx.restore();
    },
  };
}

function fillPose(pose: GliderPose, scene: FlightScene, state: FlightState): void {
  const level = ringLevel(state.combo);
  pose.pitch = scene.pitch;
  pose.crank = state.crank;
  pose.prop = scene.propAngle;
  pose.blur = clamp((scene.propSpeed - 12) / 22, 0, 1);
  pose.accent = level >= 2 ? flightComboColour(level) : hudPalette.teal;
  pose.cheer = scene.landing.cheer;
  pose.dark = scene.dark;
}

function drawShadow(ctx: Ctx, { layout: { groundY, h }, gliderX, size, alt }: FlightScene): void {
  const k = clamp(1 - alt / 140, 0.25, 1);
  ctx.fillStyle = "#000000";
  ctx.globalAlpha = 0.22 * k;
  ctx.beginPath();
  ctx.ellipse(gliderX, groundY + 0.25 * (h - groundY), 5 * size * k, 0.5 * size * k, 0, 0, 2 * Math.PI);
  ctx.fill();
  ctx.globalAlpha = 1;
}

function drawBubble(ctx: Ctx, { gliderX, gliderY, size, time }: FlightScene): void {
  const pulse = Math.sin(10 * time);
  ctx.beginPath();
  ctx.arc(gliderX - 1.2 * size, gliderY - 0.9 * size, 6.2 * size, 0, 2 * Math.PI);
  ctx.fillStyle = "rgba(45,212,191,0.1)";
  ctx.fill();
  ctx.globalAlpha = 0.4 + 0.2 * pulse;
  ctx.strokeStyle = hudPalette.teal;
  ctx.lineWidth = 0.9 * size;
  ctx.stroke();
  ctx.globalAlpha = 0.9;
  ctx.strokeStyle = "#d7fff6";
  ctx.lineWidth = 0.16 * size;
  ctx.stroke();
  ctx.globalAlpha = 1;
}

/** Draws the current banner where the panels leave room. */
function drawBanner(ctx: Ctx, scene: FlightScene, dt: number): void {
  const {
    banner,
    way: { storm },
    layout: { w, u, topFree },
  } = scene;
  if (!banner) return;
  banner.age += dt;
  const share = banner.age / banner.duration;
  if (share >= 1) {
    scene.banner = null;
    return;
  }
  ctx.globalAlpha = clamp((1 - share) / 0.2, 0, 1);
  // Banners are smaller while the warning of a storm shows.
  const size = (storm ? 1.2 : 2.6) * u * (0.6 + 0.4 * Math.min(1, 10 * share));
  drawOutlinedText(
    ctx,
    banner.text,
    w / 2,
    Math.max(scene.bannerTop, topFree) + (storm ? 1 : 2.2) * u,
    size,
    banner.colour,
    "center",
    900,
  );
  ctx.globalAlpha = 1;
}

function playLoops(state: FlightState): void {
  const climb = Math.abs(state.vy);
  gameSound.loop(
    "wind",
    0.35 + clamp(climb / 40, 0, 0.5) + (state.zone?.kind === "head" ? 0.3 : 0),
    700 + 30 * state.speed + 20 * climb,
  );
  gameSound.loop("hum", 0.5, 300 + 500 * clamp(state.pSmooth / riderFtpW(state), 0, 1.6));
}
