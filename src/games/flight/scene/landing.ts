import { clamp } from "../../../core/numbers";
import { lerp, smoothUnit } from "../../../core/easing";
import type { Ctx } from "../../kit/paint";
import { makeSprite, type Sprite } from "../../kit/sprites";
import { gameSound } from "../../sound/gameSound";
import { fillBlob } from "../art/shapes";
import type { FlightState } from "../flightState";
import { flightGold } from "../art/flightPalettes";
import type { FlightScene, Landing } from "./flightScene";

const downS = 2.4;
export const coastS = 0.6;

/** Brings the glider down once the time is up. */
export function land(scene: FlightScene, state: FlightState, dt: number): void {
  const { landing, layout, size } = scene;
  if (landing.seconds === 0) landing.startY = scene.gliderY + scene.follow;
  landing.seconds += dt;
  landing.coastM = state.speed * coastS * (1 - Math.exp(-landing.seconds / coastS));
  const share = clamp(landing.seconds / downS, 0, 1);
  const standsS = Math.max(0, landing.seconds - downS);
  const groundY = layout.groundY + 0.25 * (layout.h - layout.groundY) - 2.3 * size;
  scene.gliderY = lerp(landing.startY, groundY, smoothUnit(share)) - scene.follow;
  scene.gliderX += 0.2 * layout.w * smoothUnit(share) + 0.12 * layout.w * (1 - Math.exp(-1.2 * standsS));
  scene.pitch =
    share < 0.7 ? 0.1 : -0.16 * Math.sin((((share - 0.7) / 0.3) * Math.PI) / 2) * (1 - clamp(standsS, 0, 1));
  if (share >= 1) {
    if (!landing.isDown) touchDown(scene);
    landing.cheer = Math.min(1, landing.cheer + 2.2 * dt);
    if (standsS < 2.5 && scene.random() < 0.8) addPuff(scene, 1.3, 0.7);
  }
  agePuffs(landing, dt);
}

function touchDown(scene: FlightScene): void {
  scene.landing.isDown = true;
  gameSound.thud(0.35);
  for (let i = 0; i < 30; i++) addPuff(scene, 2, 1);
  const { layout, column, gliderX, gliderY } = scene;
  const [x, altitude] = [scene.x + (gliderX - column) / layout.ppx, (layout.bandBottom - gliderY) / layout.ppu - 8];
  scene.particles.burst(
    x,
    altitude - 6,
    {
      n: 30,
      speed: 26,
      life: 1,
      size: 1.2,
      colors: [flightGold, "#ffffff"],
      dir: Math.PI * 0.6,
      spread: 1.6,
      gravity: -30,
    },
    scene.random,
  );
}

function addPuff({ landing, gliderX, gliderY, follow, size, random }: FlightScene, life: number, scale: number): void {
  landing.puffs.push({
    x: gliderX - size * (1 + 4 * random()),
    y: gliderY + follow + size * (2 + 0.3 * random()),
    vx: -size * (3 + 9 * random()) * scale,
    vy: -size * (0.6 + 2.6 * random()) * scale,
    r: size * lerp(1.4, 3.6, random()) * scale,
    life,
    max: life,
  });
}

function agePuffs({ puffs }: Landing, dt: number): void {
  let kept = 0;
  for (const puff of puffs) {
    puff.life -= dt;
    if (puff.life <= 0) continue;
    puff.vx *= Math.exp(-2 * dt);
    puff.vy *= Math.exp(-2.5 * dt);
    puff.x += puff.vx * dt;
    puff.y += puff.vy * dt;
    puffs[kept++] = puff;
  }
  puffs.length = kept;
}

const puffColours = { dayDust: "240,214,178", nightDust: "150,165,185", smoke: "92,86,120" } as const;
const puffPictures: Partial<Record<keyof typeof puffColours, Sprite | null>> = {};

/** Dust or smoke as a soft ball, painted once for each kind. */
export const puffSprite = (kind: keyof typeof puffColours): Sprite | null =>
  (puffPictures[kind] ??= makeSprite(64, 64, (ctx) =>
    fillBlob(ctx, 32, 32, 32, 32, (alpha) => `rgba(${puffColours[kind]},${alpha})`, kind === "smoke" ? 0.6 : 0.16),
  ));

export function drawPuffs(ctx: Ctx, { landing, follow, dark }: FlightScene): void {
  const sprite = landing.puffs.length > 0 ? puffSprite(dark ? "nightDust" : "dayDust") : null;
  if (!sprite) return;
  for (const { x, y, r, life, max } of landing.puffs) {
    const left = life / max;
    const radius = r * (1.8 - 0.8 * left);
    ctx.globalAlpha = Math.min(1, 1.1 * left);
    ctx.drawImage(sprite.image, x - radius, y - follow - radius, 2 * radius, 2 * radius);
  }
  ctx.globalAlpha = 1;
}
