import { clamp } from "../../../../core/numbers";
import { hash01 } from "../../../kit/numbers";
import type { Ctx } from "../../../kit/paint";
import { drawSprite, tileSprite } from "../../../kit/sprites";
import { roadM } from "../camera";
import type { SprintScene } from "./sprintScene";

/** Pixels by which the picture may be shaken. It is drawn that far beyond the screen. */
const edgePx = 16;

export function drawSky(ctx: Ctx, { pictures, w, h, camera: { hy, lat }, at, palette }: SprintScene): void {
  ctx.fillStyle = palette.grass[1];
  ctx.fillRect(-edgePx, hy, w + 2 * edgePx, h - hy + edgePx);
  if (!pictures) {
    ctx.fillStyle = palette.sky[2][1];
    ctx.fillRect(-edgePx, -edgePx, w + 2 * edgePx, hy + edgePx);
    return;
  }
  // The view may have changed its size since the pictures were painted.
  const k = h / pictures.h;
  const foot = hy + pictures.margin * k;
  const { sky, mid, near } = pictures;
  // The sky is scaled to cover everything above the horizon, and shifted so that the sun stays at 80 % of the width.
  const width = w + 2 * edgePx;
  const skyK = Math.max(width / sky.w, (foot + edgePx) / sky.h);
  drawSprite(ctx, sky, 0.8 * (width - sky.w * skyK) - edgePx, foot - sky.h * skyK, sky.w * skyK, sky.h * skyK);
  ctx.translate(-edgePx, 0);
  tileSprite(ctx, mid, 7 * lat + 0.03 * at[0], foot - mid.h * k, w + 2 * edgePx, k);
  tileSprite(ctx, near, 14 * lat + 0.07 * at[0], foot - near.h * k, w + 2 * edgePx, k);
  ctx.translate(edgePx, 0);
}

/** Draws the ground from a single picture. Seen from beside the middle of the road, it is only slanted. */
export function drawGround(ctx: Ctx, { pictures, w, h, camera: { hy, f, lat, hgt, cx } }: SprintScene): void {
  if (!pictures) return;
  const { image, w: layerW, h: layerH } = pictures.ground;
  const k = h / pictures.h;
  const ratio = image.height / layerH;
  const top = (hgt * f) / roadM.farthest;
  const rows = h - hy + edgePx;
  const wide = roadM.cameraHeight / hgt;
  const half = (layerW / 2) * k * wide;
  const slant = (Math.abs(lat) / hgt) * rows;
  const from = (top / k) * ratio;
  const height = Math.min((rows / k) * ratio, image.height) - from;
  if (half - slant < w / 2 + edgePx)
    ctx.drawImage(image, 0, from, 1, height, -edgePx, hy + top, w + 2 * edgePx, (height / ratio) * k);
  ctx.save();
  ctx.transform(wide, 0, -lat / hgt, 1, cx, hy);
  ctx.drawImage(image, 0, from, image.width, height, (-layerW / 2) * k, top, layerW * k, (height / ratio) * k);
  ctx.restore();
}

/** Metres beyond the road at which the tint of the grass changes. Far away only every third of them counts. */
const bands = [0, 1.2, 3, 6, 11, 19, 32, 58, 100, 150];
const tintSegments = 64;
/** By segment, band and side: which tints its two triangles have (2 bits each), and which way it is cut. */
const tints = Uint8Array.from(
  { length: tintSegments * bands.length * 2 },
  (_, i) =>
    Math.floor(4 * hash01(1.9 * i)) | (Math.floor(4 * hash01(2.7 * i + 5)) << 2) | (hash01(3.3 * i + 9) > 0.5 ? 16 : 0),
);

export function drawFacets(ctx: Ctx, scene: SprintScene): void {
  const { facets } = scene.palette;
  for (let tint = 0; tint < facets.length; tint++) {
    ctx.fillStyle = facets[tint];
    ctx.beginPath();
    traceFacets(ctx, scene, tint, true);
    traceFacets(ctx, scene, tint, false);
    ctx.fill();
  }
}

/**
 * How far each corner is moved along the road, in shares of a segment, so that no line runs across the whole meadow.
 */
const shifts = Float32Array.from(
  { length: tintSegments * bands.length * 2 },
  (_, i) => 0.7 * (hash01(4.3 * i + 11) - 0.5),
);

/** Adds the facets of one tint to the path. Far away they are larger. */
function traceFacets(ctx: Ctx, { w, camera }: SprintScene, tint: number, isNear: boolean): void {
  const { x, lat, hgt, f, cx, hy } = camera;
  const lengthM = isNear ? 5 : 23;
  const every = isNear ? 1 : 3;
  const fromM = isNear ? camera.near : x + 52;
  const toM = x + (isNear ? 52 : 190);
  for (let segment = Math.floor(fromM / lengthM) - 1; (segment - 1) * lengthM < toM; segment++) {
    const row = ((segment * (isNear ? 1 : 7)) & (tintSegments - 1)) * bands.length;
    const nextRow = (((segment + 1) * (isNear ? 1 : 7)) & (tintSegments - 1)) * bands.length;
    for (let band = 0; band + every < bands.length; band += every) {
      for (let side = 0; side < 2; side++) {
        const at = 2 * (row + band) + side;
        const look = tints[at];
        const first = (look & 3) === tint;
        const second = ((look >> 2) & 3) === tint;
        if (!first && !second) continue;
        const next = 2 * (nextRow + band) + side;
        // Pixels per metre at the four corners.
        const nearInner = f / (clamp((segment + shifts[at]) * lengthM, fromM, toM) - x);
        const nearOuter = f / (clamp((segment + shifts[at + 2 * every]) * lengthM, fromM, toM) - x);
        const farInner = f / (clamp((segment + 1 + shifts[next]) * lengthM, fromM, toM) - x);
        const farOuter = f / (clamp((segment + 1 + shifts[next + 2 * every]) * lengthM, fromM, toM) - x);
        const inner = (side === 0 ? -roadM.grass - bands[band] : roadM.grass + bands[band]) - lat;
        const outer = (side === 0 ? -roadM.grass - bands[band + every] : roadM.grass + bands[band + every]) - lat;
        if (side === 0 ? cx + inner * farInner < 0 : cx + inner * farInner > w) continue;
        const isCutInwards = (look & 16) !== 0;
        if (first) {
          ctx.moveTo(cx + inner * nearInner, hy + hgt * nearInner);
          ctx.lineTo(cx + outer * nearOuter, hy + hgt * nearOuter);
          if (isCutInwards) ctx.lineTo(cx + inner * farInner, hy + hgt * farInner);
          else ctx.lineTo(cx + outer * farOuter, hy + hgt * farOuter);
        }
        if (second) {
          if (isCutInwards) ctx.moveTo(cx + outer * nearOuter, hy + hgt * nearOuter);
          else ctx.moveTo(cx + inner * nearInner, hy + hgt * nearInner);
          ctx.lineTo(cx + outer * farOuter, hy + hgt * farOuter);
          ctx.lineTo(cx + inner * farInner, hy + hgt * farInner);
        }
      }
    }
  }
}
