import { lerp } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import type { Ctx } from "../../kit/paint";
import { avalancheRiderColours } from "../art/avalancheThemes";
import { drawAvalancheRider, type RiderPose } from "../art/riderFigure";
import { avalancheConstants } from "../avalancheLevels";
import { avalancheGradeAt, hopHeight, type AvalancheState } from "../avalancheState";
import { verticalExaggeration } from "../avalancheView";
import { screenY, type AvalancheScene } from "./avalancheScene";

const { hopDurationS } = avalancheConstants;
const throwS = 0.65;
const staggerS = 1.3;
const pose: RiderPose = { crank: 0, wheel: 0, pitch: 0, stand: 0, lean: 0, squash: 0, thrown: 0, speed: 0 };

export function drawRider(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  if (state.result === "caught" && state.endT > 0.35) return;
  const { ppm, riderX, roadT, dark } = scene;
  const height = hopHeight(scene.hopT);
  const slope = Math.atan((avalancheGradeAt(state, scene.x) / 100) * verticalExaggeration);
  const road = screenY(scene, state, scene.x);
  const wheels = road - height * ppm;
  fillPose(scene, state, slope);

  ctx.fillStyle = dark ? "rgba(5,8,25,0.3)" : "rgba(60,50,110,0.2)";
  ctx.beginPath();
  ctx.ellipse(
    riderX - (0.9 + 0.4 * height) * ppm,
    road + 0.15 * roadT,
    (1.5 - 0.35 * height) * ppm,
    0.08 * ppm,
    -slope,
    0,
    2 * Math.PI,
  );
  ctx.fill();
  if (state.windT > 0) drawTailwind(ctx, scene, wheels);
  if (dark) drawHeadlight(ctx, scene, wheels);
  // In a crash the bike tips forward: this keeps the front wheel on the road while the rear one leaves it.
  const lift = scene.calm ? 0 : 0.5 * Math.sin(0.75 * pose.thrown) * ppm;
  drawAvalancheRider(ctx, riderX, wheels - lift, ppm, pose, avalancheRiderColours(dark));
}

/**
 * Sets the rider's pose: out of the saddle for a jump and for hard efforts, sooner where it is steep; nose up at
 * take-off, down before the landing.
 */
function fillPose(scene: AvalancheScene, state: AvalancheState, slope: number): void {
  const { hopT, landT, crashT, calm, dt } = scene;
  const isFlying = hopT < hopDurationS;
  const pushes = (avalancheGradeAt(state, scene.x) > 6.5 && state.effort > 0.85) || state.effort > 1.2;
  scene.stand = lerp(scene.stand, isFlying || pushes ? 1 : 0, Math.min(1, dt * (isFlying ? 10 : 3)));
  pose.pitch = slope;
  if (isFlying) {
    const share = hopT / hopDurationS;
    pose.pitch += 0.32 * Math.sin(Math.PI * share) * (1 - 1.4 * share);
  }
  // A crash throws the rider forward over the front wheel, and then they stagger on.
  pose.thrown = crashT < throwS ? Math.sin(Math.PI * (crashT / throwS) ** 0.7) : 0;
  if (!calm) {
    pose.pitch -= 0.75 * pose.thrown;
    if (crashT < staggerS) pose.pitch += 0.2 * Math.sin(20 * crashT) * (1 - crashT / staggerS);
  }
  pose.crank = -scene.crank;
  pose.wheel = -scene.wheel;
  pose.stand = scene.stand;
  pose.lean = clamp(state.effort - 0.5, 0, 1);
  pose.squash = landT < 0.25 ? Math.sin((Math.PI * landT) / 0.25) : 0;
  pose.speed = state.v;
}

function drawTailwind(ctx: Ctx, { ppm, riderX, time }: AvalancheScene, wheels: number): void {
  ctx.strokeStyle = "rgba(255,170,110,0.55)";
  ctx.lineWidth = Math.max(1.5, 0.06 * ppm);
  ctx.lineCap = "round";
  ctx.beginPath();
  for (let i = 0; i < 6; i++) {
    const x = riderX + (((14 * time + 1.37 * i) % 8) - 5) * ppm;
    const y = wheels - (0.4 + 0.32 * i) * ppm;
    ctx.moveTo(x, y);
    ctx.lineTo(x + 1.5 * ppm, y);
  }
  ctx.stroke();
}

function drawHeadlight(ctx: Ctx, { backdrop, ppm, riderX }: AvalancheScene, wheels: number): void {
  if (!backdrop) return;
  ctx.save();
  ctx.globalCompositeOperation = "lighter";
  ctx.translate(riderX + 0.6 * ppm * Math.cos(pose.pitch), wheels - 0.95 * ppm - 0.6 * ppm * Math.sin(pose.pitch));
  // Points the beam down at the road.
  ctx.rotate(0.27 - pose.pitch);
  ctx.drawImage(backdrop.beam.image, 0, -0.45 * ppm, 3.6 * ppm, 0.9 * ppm);
  ctx.restore();
}
