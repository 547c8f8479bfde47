import type { Ctx } from "../../kit/paint";
import { drawSpriteOnBase } from "../art/pines";
import type { AvalancheState } from "../avalancheState";
import { screenX, screenY, type AvalancheScene } from "./avalancheScene";
import { addDebris } from "./debris";
import { beyondM, downhillM, uphillM, type RoadsidePine } from "./pineRows";

const hazyPines = 4;

/** Index of the first place that may be in view, in a row with one place every `everyM` metres. */
const firstPlace = (fromM: number, everyM: number) => Math.max(0, Math.floor((fromM + beyondM) / everyM) - 1);

/** Pines behind the road, on its uphill side. */
export function drawUphillPines(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const {
    pines: { uphill },
    toM,
  } = scene;
  for (let i = firstPlace(scene.fromM, uphillM); i < uphill.length && i * uphillM - beyondM < toM; i++) {
    const pine = uphill[i];
    if (pine && !pine.isKnocked) drawRoadsidePine(ctx, scene, state, pine, hazyPines);
  }
}

/** Draws the pines on the slope below the road, with their shadows on the snow. */
export function drawDownhillPines(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const {
    pines: { downhill },
    ppm,
    dark,
    toM,
  } = scene;
  const first = firstPlace(scene.fromM, downhillM);
  ctx.fillStyle = dark ? "rgba(10,14,40,0.28)" : "rgba(90,90,160,0.16)";
  ctx.beginPath();
  for (let i = first; i < downhill.length && i * downhillM - beyondM < toM; i++) {
    const pine = downhill[i];
    if (!pine || pine.isKnocked) continue;
    const height = pine.height * ppm;
    const x = screenX(scene, pine.x) - 0.45 * height;
    const y = screenY(scene, state, pine.x) + pine.depth * ppm;
    ctx.moveTo(x + 0.57 * height, y);
    ctx.ellipse(x, y, 0.57 * height, 0.05 * height, 0, 0, 2 * Math.PI);
  }
  ctx.fill();
  for (let i = first; i < downhill.length && i * downhillM - beyondM < toM; i++) {
    const pine = downhill[i];
    if (pine && !pine.isKnocked) drawRoadsidePine(ctx, scene, state, pine, 0);
  }
}

/** Draws a pine. It shakes when the avalanche comes near, and is swept away when it arrives. */
function drawRoadsidePine(
  ctx: Ctx,
  scene: AvalancheScene,
  state: AvalancheState,
  pine: RoadsidePine,
  sprites: number,
): void {
  const { backdrop, frontAtM, ppm } = scene;
  const ahead = pine.x - frontAtM;
  const isReached = state.avStarted && scene.isFrontSeen;
  if (isReached && ahead < -0.3) {
    pine.isKnocked = true;
    if (ahead > -4) sweepAway(scene, state, pine);
    return;
  }
  if (!backdrop) return;
  const sprite = backdrop.pines[sprites + pine.kind];
  const x = screenX(scene, pine.x);
  const y = screenY(scene, state, pine.x) + pine.depth * ppm;
  if (!isReached || ahead >= 4) {
    drawSpriteOnBase(ctx, sprite, x, y, pine.height * ppm);
    return;
  }
  ctx.save();
  ctx.translate(x, y);
  ctx.rotate((1 - ahead / 4) * 0.4 + (scene.calm ? 0 : 0.05 * Math.sin(23 * scene.time + pine.x)));
  drawSpriteOnBase(ctx, sprite, 0, 0, pine.height * ppm);
  ctx.restore();
}

function sweepAway(scene: AvalancheScene, { avV }: AvalancheState, { x, depth, height, kind }: RoadsidePine): void {
  const { random } = scene;
  addDebris(scene, {
    x,
    y: 0.2,
    d: depth,
    vx: avV + 0.3 + 0.8 * random(),
    vy: 1 + 1.5 * random(),
    rot: 0,
    vr: 2.2 + 1.2 * random(),
    r: height,
    kind: "pine",
    life: 1.1,
    seed: kind,
  });
}
