import { clamp } from "../../../core/numbers";
import { hash01 } from "../../kit/numbers";
import type { Ctx } from "../../kit/paint";
import { avalancheIce, type FourShades } from "../art/avalancheThemes";
import { drawFacetedLump, type Lump } from "../art/lump";
import { snowflakePath } from "../art/roadThings";
import type { AvalancheState } from "../avalancheState";
import { screenY, type AvalancheScene } from "./avalancheScene";

const lump: Lump = { x: 0.5, y: 0.5, radius: 0.5, rotation: 0.5, seed: 0 };
/** The front in this frame: position and scale in pixels, heights of cloud and crest in metres. */
const wall = { x: 0, base: 0, ppm: 1, time: 0, alpha: 1, isIce: false, isFar: false, cloud: 0, crest: 0 };

/**
 * Draws the front of the avalanche: a wave of snow that breaks over and over, with a cloud above it. Its lumps keep
 * their shape and only move with time; a frozen front stands still.
 */
export function drawAvalancheFront(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const {
    frontX,
    ppm,
    threat,
    shades: { avFront, avBack, avDeep },
  } = scene;
  const gone = state.result === "summit" ? clamp(state.endT / 1.8, 0, 1) : 0;
  if (frontX < -8 * ppm || gone >= 1) return;
  wall.x = frontX;
  wall.base = screenY(scene, state, scene.frontAtM);
  wall.ppm = ppm;
  wall.alpha = 1 - gone;
  wall.isIce = state.freezeT > 0;
  wall.time = wall.isIce ? 0 : scene.time;
  wall.isFar = scene.trueFrontX < frontX - 1;
  wall.cloud = (10 + 4 * threat) * (1 - 0.5 * gone);
  wall.crest = 0.37 * wall.cloud;

  drawHaze(ctx, scene);
  if (!wall.isIce) drawClouds(ctx, scene);
  drawShine(ctx, scene);
  fillMass(ctx, wall.isIce ? avalancheIce[2] : avBack[2], wall.isIce ? avalancheIce[3] : avDeep, scene.h);
  drawMassLumps(ctx, wall.isIce ? avalancheIce : avBack);
  if (!wall.isIce) drawVeil(ctx, scene);
  drawBreakingLumps(ctx, wall.isIce ? avalancheIce : avFront);
  if (wall.isIce) drawStars(ctx);
  else {
    drawPowder(ctx, scene);
    drawSpray(ctx, scene);
  }
  ctx.globalAlpha = 1;
}

const px = (metres: number) => wall.x + metres * wall.ppm;
const py = (metres: number) => wall.base - metres * wall.ppm;

/**
 * Horizontal position of the wave's face in metres, at the share `k` of the crest's height; negative is behind the
 * foot. The face is hollow below and hangs over above. Below the road, where `k` is negative, it runs down the slope.
 */
function faceM(k: number): number {
  if (k < 0) return 1.1 * k * wall.crest * 0.5;
  if (k > 0.86) return -0.2 - 40 * (k - 0.86) ** 2;
  return -0.2 - 1.1 * Math.sin((Math.PI * k) / 0.86);
}

/** Draws the haze that hides everything behind the front. */
function drawHaze(ctx: Ctx, { backdrop, ppm, h, shades }: AvalancheScene): void {
  const left = px(-14);
  const top = py(16);
  ctx.globalAlpha = wall.alpha;
  ctx.fillStyle = shades.avHazeSolid;
  if (left > -10) ctx.fillRect(-10, top, left + 10.5, h + 10 - top);
  if (backdrop) ctx.drawImage(backdrop.avHaze.image, left, top, 15 * ppm, 36 * ppm);
}

function drawClouds(ctx: Ctx, { backdrop }: AvalancheScene): void {
  if (!backdrop) return;
  for (let i = wall.isFar ? 8 : 13; i > 0; i--) {
    const cycle = (wall.time * (0.1 + 0.06 * hash01(3.1 * i)) + hash01(5.7 * i)) % 1;
    const r = (2.2 + 2.4 * hash01(7.9 * i)) * (0.7 + 0.6 * cycle) * wall.ppm;
    const x = px(3 * cycle - 2 - 8 * hash01(1.3 * i));
    const y = py((0.4 + 0.6 * hash01(2.9 * i)) * wall.cloud + 3.5 * cycle);
    ctx.globalAlpha = wall.alpha * (0.3 + 0.6 * Math.sin(Math.PI * cycle));
    ctx.drawImage(backdrop.puffs[i % 3].image, x - r, y - r, 2 * r, 2 * r);
  }
  ctx.globalAlpha = wall.alpha;
}

function drawShine(ctx: Ctx, { backdrop, ppm, dark }: AvalancheScene): void {
  if (!backdrop) return;
  const size = 1.9 * wall.cloud * ppm;
  if (dark) ctx.globalCompositeOperation = "lighter";
  ctx.drawImage(
    (wall.isIce ? backdrop.iceGlow : backdrop.glow).image,
    px(-3) - size / 2,
    py(0.45 * wall.cloud) - size / 2,
    size,
    size,
  );
  ctx.globalCompositeOperation = "source-over";
}

/** The body of the wave, and the shade in its hollow. */
function fillMass(ctx: Ctx, colour: string, shade: string, h: number): void {
  const foot = -(h + 20 - wall.base) / (wall.ppm * wall.crest);
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.moveTo(-20, h + 20);
  ctx.lineTo(px(faceM(foot)), h + 20);
  for (let k = 0; k <= 1.001; k += 0.1) ctx.lineTo(px(faceM(k)), py(k * wall.crest));
  ctx.lineTo(px(-5), py(1.05 * wall.crest));
  ctx.lineTo(Math.min(-20, px(-14)), py(1.3 * wall.crest));
  ctx.fill();
  ctx.fillStyle = shade;
  ctx.beginPath();
  ctx.moveTo(px(-0.4), py(0));
  for (let k = 0.1; k <= 0.85; k += 0.15) ctx.lineTo(px(faceM(k)), py(k * wall.crest));
  ctx.lineTo(px(-1.8), py(0.78 * wall.crest));
  ctx.lineTo(px(-2.7), py(0.4 * wall.crest));
  ctx.lineTo(px(-2.2), py(0));
  ctx.fill();
}

/** Draws the lumps that roll along behind the wave's face, up to the crest and down the slope below the road. */
function drawMassLumps(ctx: Ctx, colours: FourShades): void {
  for (let column = 6; column >= 0; column--) {
    for (let row = 5; row >= -2; row--) {
      const id = 31 * column + row + 7;
      const k = (row + 0.8 * hash01(1.7 * id)) / 5;
      const x =
        faceM(Math.min(k, 0.84)) -
        1.3 -
        1.7 * (column + 0.7 * hash01(2.3 * id)) +
        0.25 * Math.sin(1.3 * wall.time + id);
      const r = (0.55 + 1.1 * hash01(3.7 * id) ** 2) * (1 + 0.12 * column);
      if (px(x + r) < 0) continue;
      const y = k * wall.crest * (1 + 0.05 * column) + 0.2 * Math.sin(0.9 * wall.time + 2 * id);
      lump.x = px(x);
      lump.y = py(y);
      lump.radius = r * wall.ppm;
      lump.rotation = id - 0.5 * wall.time;
      lump.seed = id;
      drawFacetedLump(ctx, lump, colours);
    }
  }
}

/** Veils what follows the front in its own dust, so that only the front is sharp. */
function drawVeil(ctx: Ctx, { backdrop, ppm, h, shades }: AvalancheScene): void {
  if (!backdrop) return;
  const left = px(-12);
  ctx.globalAlpha = 0.75 * wall.alpha;
  ctx.drawImage(backdrop.avHaze.image, left, py(wall.cloud), 10.5 * ppm, wall.cloud * ppm + h);
  if (left > 0) {
    ctx.fillStyle = shades.avHazeSolid;
    ctx.fillRect(-10, py(wall.cloud), left + 10, wall.cloud * ppm + h);
  }
  ctx.globalAlpha = wall.alpha;
}

/** Draws the lumps that tumble over the crest, fall in front of the hollow and vanish under the foot of the wave. */
function drawBreakingLumps(ctx: Ctx, colours: FourShades): void {
  const count = wall.isFar ? 16 : 24;
  for (let i = 0; i < count; i++) {
    const way = (i / count + 0.22 * wall.time + 0.02 * hash01(i)) % 1;
    const size = 0.5 + 0.55 * hash01(6.7 * i);
    // The first part of the way leads up to the edge, the rest falls from it.
    const isFalling = way > 0.55;
    const fall = isFalling ? (way - 0.55) / 0.45 : 0;
    const x = isFalling
      ? -0.35 - size * 0.7 - 0.9 * hash01(4.3 * i) + 0.3 * Math.sin(Math.PI * fall)
      : -0.5 - size - 2.6 * (1 - way / 0.55) ** 1.4;
    const k = isFalling ? 0.93 * (1 - fall ** 1.7) : 0.93 + 0.1 * Math.sin((Math.PI * way) / 0.55);
    const grows = Math.min(1, way / 0.12, (1 - way) / 0.05);
    lump.x = px(x);
    lump.y = py(k * wall.crest);
    lump.radius = size * Math.max(0.1, grows) * wall.ppm;
    lump.rotation = i + 2.4 * wall.time * (isFalling ? 1.5 : 1);
    lump.seed = 80 + i;
    drawFacetedLump(ctx, lump, colours);
  }
}

/** Draws the powder snow that billows at the foot of the wave and swallows the road and the slope below it. */
function drawPowder(ctx: Ctx, { backdrop, h }: AvalancheScene): void {
  if (!backdrop) return;
  const belowM = (h - wall.base) / wall.ppm;
  ctx.globalAlpha = 0.9 * wall.alpha;
  for (let i = 0; i < 16; i++) {
    const share = i / 15;
    const r = (1.3 + 0.7 * hash01(3.3 * i) + 0.15 * Math.sin(1.7 * wall.time + 2 * i)) * wall.ppm;
    const x = px(-1.1 - 0.9 * share + 0.9 * hash01(7.1 * i) + 0.25 * Math.sin(1.1 * wall.time + i));
    const y = py(0.9 - (belowM + 0.9) * share);
    ctx.drawImage(backdrop.puffs[i % 3].image, x - r, y - r, 2 * r, 2 * r);
  }
  ctx.globalAlpha = wall.alpha;
}

/** Snow dust that runs ahead of the wave, thickest on the ground. */
function drawSpray(ctx: Ctx, { backdrop, threat }: AvalancheScene): void {
  if (!backdrop) return;
  const count = 16 + Math.round(8 * threat);
  for (let i = 0; i < count; i++) {
    const isLow = i % 4 !== 0;
    const cycle = (wall.time * (0.5 + 0.4 * hash01(2.1 * i)) + hash01(6.3 * i)) % 1;
    const r = (0.5 + 0.9 * hash01(4.9 * i)) * (0.6 + 0.9 * cycle) * wall.ppm;
    const x = px(-1.6 - 1.4 * hash01(1.1 * i) + (2 + 1.5 * threat) * cycle);
    const y = py(
      isLow ? 1.2 * cycle * hash01(9.1 * i) - 0.4 : (0.9 + 0.3 * hash01(3.9 * i)) * wall.crest + 1.2 * cycle,
    );
    ctx.globalAlpha = wall.alpha * Math.min(1, 6 * cycle) * (1 - cycle) * 0.9;
    ctx.drawImage(backdrop.puffs[i % 3].image, x - r, y - r, 2 * r, 2 * r);
  }
  ctx.globalAlpha = wall.alpha;
}

function drawStars(ctx: Ctx): void {
  ctx.strokeStyle = "#ffffff";
  ctx.lineWidth = 2;
  ctx.lineCap = "round";
  ctx.beginPath();
  for (let i = 0; i < 7; i++)
    snowflakePath(
      ctx,
      px(-0.9 - 5 * hash01(5.1 * i)),
      py((0.1 + 0.85 * hash01(7.7 * i + 2)) * wall.crest),
      0.45 * wall.ppm,
      3 * hash01(i),
    );
  ctx.stroke();
}
