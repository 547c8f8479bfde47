import { clamp } from "../../../core/numbers";
import { avalancheIce } from "../art/avalancheThemes";
import { drawFacetedLump, type Lump } from "../art/lump";
import { drawSpriteOnBase } from "../art/pines";
import type { AvalancheState } from "../avalancheState";
import { screenX, screenY, type AvalancheDebris, type AvalancheScene } from "./avalancheScene";

const maxDebris = 40;
/** Reused for each piece, so that frames leave no garbage. */
const lump: Lump = { x: 0.5, y: 0.5, radius: 0.5, rotation: 0.5, seed: 0 };

export function addDebris({ debris }: AvalancheScene, piece: AvalancheDebris): void {
  if (debris.length < maxDebris) debris.push(piece);
}

/** Moves the debris: pieces fall, bounce and vanish before they reach the rider. */
export function moveDebris({ debris, dt, frontAtM, x: riderM }: AvalancheScene): void {
  let kept = 0;
  for (const piece of debris) {
    piece.life -= dt;
    if (piece.life <= 0 || piece.x < frontAtM - 2.5) continue;
    piece.vy -= 9.8 * dt;
    piece.x += piece.vx * dt;
    piece.y += piece.vy * dt;
    piece.rot += piece.vr * dt;
    if (piece.y < 0) bounce(piece);
    if (piece.x + (piece.kind === "pine" ? 0.7 * piece.r : 0) > riderM - 2) piece.life = Math.min(piece.life, 0.2);
    debris[kept++] = piece;
  }
  debris.length = kept;
}

function bounce(piece: AvalancheDebris): void {
  piece.y = 0;
  piece.vy *= -0.35;
  piece.vx *= 0.8;
  piece.vr *= 0.7;
  if (piece.kind !== "pine") piece.life = Math.min(piece.life, 0.35);
}

export function drawDebris(ctx: CanvasRenderingContext2D, scene: AvalancheScene, state: AvalancheState): void {
  const {
    ppm,
    backdrop,
    shades: { theme },
  } = scene;
  for (const { x, y, d, rot, r, kind, life, seed } of scene.debris) {
    const px = screenX(scene, x);
    const py = screenY(scene, state, x) + (d - y) * ppm;
    ctx.globalAlpha = clamp(life / 0.4, 0, 1);
    if (kind === "pine") {
      if (!backdrop) continue;
      ctx.save();
      ctx.translate(px, py);
      ctx.rotate(rot);
      drawSpriteOnBase(ctx, backdrop.pines[seed], 0, 0, r * ppm);
      ctx.restore();
    } else {
      lump.x = px;
      lump.y = py - 0.6 * r * ppm;
      lump.radius = r * ppm;
      lump.rotation = rot;
      lump.seed = seed;
      drawFacetedLump(ctx, lump, kind === "rock" ? theme.rock : state.freezeT > 0 ? avalancheIce : theme.av);
    }
  }
  ctx.globalAlpha = 1;
}
