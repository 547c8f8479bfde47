import { hash01 } from "../../kit/numbers";
import type { Sprite } from "../../kit/sprites";
import type { AvalancheState } from "../avalancheState";
import { screenX, screenY, type AvalancheScene } from "./avalancheScene";
import { addDebris } from "./debris";

type Ctx = CanvasRenderingContext2D;

const mostKnocked = 400;
const hazyPines = 4;
/** Places on a grid: one number belongs to each pine on it. */
const [uphillM, downhillM] = [4, 3];

/** Upright on its foot. */
export function drawSpriteOnBase(ctx: Ctx, { image, w, h }: Sprite, x: number, baseY: number, height: number): void {
  const width = height * w / h;
  ctx.drawImage(image, x - width / 2, baseY - height, width, height);
}

/** Those behind the road. */
export function drawUphillPines(ctx: Ctx, scene: AvalancheScene, state: AvalancheState, fromM: number, toM: number): void {
  const { backdrop, ppm } = scene;
  if (!backdrop) return;
  for (let s = Math.floor(fromM / uphillM) * uphillM - uphillM; s < toM; s += uphillM) {
    if (hash01(0.37 * s + 11) < 0.55) continue;
    const x = s + 3 * hash01(1.9 * s);
    const kind = Math.floor(4 * hash01(7.3 * s));
    const baseY = screenY(scene, state, x) - (0.15 + 0.4 * hash01(4.1 * s)) * ppm;
    drawRoadsidePine(ctx, scene, state, backdrop.pines[hazyPines + kind], 2 * s, x, baseY, 1.7 + 1.7 * hash01(2.7 * s), -0.3, kind);
  }
}

const isBare = (s: number) => hash01(0.53 * s + 5) < 0.5;
const downhillX = (s: number) => s + 2.5 * hash01(1.7 * s);
const downhillDepth = (s: number) => 2 + 5 * hash01(3.1 * s);
const downhillHeight = (s: number) => downhillDepth(s) * (0.7 + 0.25 * hash01(5.3 * s));

/** Those on the slope before the road, with their shadows on the snow. */
export function drawDownhillPines(ctx: Ctx, scene: AvalancheScene, state: AvalancheState, fromM: number, toM: number): void {
  const { backdrop, ppm, dark, knockedPines } = scene;
  if (!backdrop) return;
  const first = Math.floor(fromM / downhillM) * downhillM - downhillM;
  ctx.fillStyle = dark ? "rgba(10,14,40,0.28)" : "rgba(90,90,160,0.16)";
  ctx.beginPath();
  for (let s = first; s < toM; s += downhillM) {
    if (isBare(s) || knockedPines.has(2 * s + 1)) continue;
    const height = downhillHeight(s) * ppm;
    const [x, y] = [screenX(scene, downhillX(s)) - 0.45 * height, screenY(scene, state, downhillX(s)) + downhillDepth(s) * ppm];
    ctx.moveTo(x + 0.57 * height, y);
    ctx.ellipse(x, y, 0.57 * height, 0.05 * height, 0, 0, 2 * Math.PI);
  }
  ctx.fill();
  for (let s = first; s < toM; s += downhillM) {
    if (isBare(s)) continue;
    const [x, depth, kind] = [downhillX(s), downhillDepth(s), Math.floor(4 * hash01(9.7 * s))];
    drawRoadsidePine(ctx, scene, state, backdrop.pines[kind], 2 * s + 1, x, screenY(scene, state, x) + depth * ppm, downhillHeight(s), depth, kind);
  }
}

/** It shakes before the avalanche and is swept away by it. Heights are metres. */
function drawRoadsidePine(
  ctx: Ctx, scene: AvalancheScene, state: AvalancheState, sprite: Sprite, id: number, x: number, baseY: number, heightM: number, depthM: number, kind: number,
): void {
  const { knockedPines, frontAtM, ppm, random } = scene;
  if (knockedPines.has(id)) return;
  const ahead = x - frontAtM;
  const isReached = state.avStarted && scene.isFrontSeen;
  if (isReached && ahead < -0.3) {
    knockedPines.add(id);
    if (knockedPines.size > mostKnocked) forgetPines(scene);
    if (ahead > -4) {
      addDebris(scene, {
        x, y: 0.2, d: depthM, vx: state.avV + 0.3 + 0.8 * random(), vy: 1 + 1.5 * random(), rot: 0, vr: 2.2 + 1.2 * random(), r: heightM, kind: "pine", life: 1.1, seed: kind,
      });
    }
    return;
  }
  const baseX = screenX(scene, x);
  if (!isReached || ahead >= 4) {
    drawSpriteOnBase(ctx, sprite, baseX, baseY, heightM * ppm);
    return;
  }
  ctx.save();
  ctx.translate(baseX, baseY);
  ctx.rotate((1 - ahead / 4) * 0.4 + (scene.calm ? 0 : 0.05 * Math.sin(23 * scene.time + x)));
  drawSpriteOnBase(ctx, sprite, 0, 0, heightM * ppm);
  ctx.restore();
}

function forgetPines({ knockedPines, x }: AvalancheScene): void {
  for (const id of knockedPines) if (id / 2 < x - 200) knockedPines.delete(id);
}
