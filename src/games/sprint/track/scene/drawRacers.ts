import { clamp } from "../../../../core/numbers";
import { formatNumber } from "../../../../i18n/format";
import { NumberText } from "../../../kit/numberText";
import { clampCentre } from "../../../kit/numbers";
import type { Ctx } from "../../../kit/paint";
import { playerColours } from "../../../kit/palette";
import { roundRectPath } from "../../../kit/panels";
import { hudFont, hudTextWidth } from "../../../kit/text";
import { racerName } from "../../opponents";
import { draftLeader, heatDistance, type SprintState } from "../../sprintState";
import { racerLooks } from "../art/racerLooks";
import { joint, seenX, seenY, type RiderPose, type RiderSight } from "../art/riderJoints";
import { drawSprintRider } from "../art/sprintRider";
import { projectPoint, roadM, shown, traceGround, type ScreenPoint } from "../camera";
import { drawAirflow } from "./drawAir";
import { drawFinishArch } from "./drawFinishArch";
import { isRacing, slingLeft, type SprintScene } from "./sprintScene";

/** Metres from the camera within which nobody is drawn. */
const nearestM = 2.4;
const bibs = ["1", "2", "3", "4"];
/** Where the rear wheel of the racer who is being drawn touches the road. */
const foot: ScreenPoint = { x: 0.5, y: 0.5, k: 0.5 };
const pose: RiderPose = {
  crank: 0.5,
  standing: 0.5,
  low: 0.5,
  effort: 0.5,
  ready: 0.5,
  joy: 0.5,
  bib: "",
  dark: false,
  time: 0.5,
  blinkPhase: 0,
};
const sight: RiderSight = { behindM: 0.5, aboveM: 0.5, asideM: 0.5 };

/** Draws the racers back to front, with the finish arch among them. */
export function drawRacers(ctx: Ctx, scene: SprintScene, state: SprintState): void {
  const finishM = heatDistance(state);
  const leader = draftLeader(state);
  scene.duelId = duelOf(scene, state, finishM);
  drawLead(ctx, scene);
  let hasArch = false;
  tagCount = 0;
  for (const id of scene.order) {
    if (!hasArch && scene.at[id] < finishM) {
      drawFinishArch(ctx, scene, state);
      hasArch = true;
    }
    drawRacer(ctx, scene, state, id);
    if (id === 0 || state.phase !== "race" || scene.at[id] < scene.at[0] - 1) continue;
    const isLeader = leader?.id === id;
    if (isLeader || state.racers[id].v > 9)
      drawAirflow(ctx, scene, state, id, isLeader ? clamp(state.racers[0].draft / 0.35, 0, 1) : 0);
  }
  if (!hasArch) drawFinishArch(ctx, scene, state);
}

/** Returns the id of the opponent who is wheel to wheel with the rider near the line, or −1. */
function duelOf({ at }: SprintScene, state: SprintState, finishM: number): number {
  let nearest = -1;
  let offM = 2;
  if (!isRacing(state) || at[0] < 0.7 * finishM) return nearest;
  for (const { id, finishT } of state.racers) {
    if (id === 0 || finishT !== null || Math.abs(at[id] - at[0]) >= offM) continue;
    offM = Math.abs(at[id] - at[0]);
    nearest = id;
  }
  return nearest;
}

/** Metres from where the rear wheel touches the road to the front of the bike. */
const noseM = 1.33;

/**
 * Marks on the road who leads in a duel, and by how much: from one front wheel to the other, as a judge at the line
 * would see it.
 */
function drawLead(ctx: Ctx, { camera, at, aside, duelId, isPreview }: SprintScene): void {
  if (duelId < 0 || isPreview) return;
  const leadM = at[0] - at[duelId];
  const rearM = Math.min(at[0], at[duelId]) + noseM;
  const left = Math.min(aside[0], aside[duelId]);
  const right = Math.max(aside[0], aside[duelId]);
  ctx.fillStyle = leadM >= 0 ? "rgba(62,224,138,0.5)" : "rgba(255,93,93,0.55)";
  ctx.beginPath();
  traceGround(ctx, camera, rearM, rearM + Math.max(0.08, Math.abs(leadM)), left, right);
  ctx.fill();
}

function drawRacer(ctx: Ctx, scene: SprintScene, state: SprintState, id: number): void {
  const { camera, at, aside, w, display } = scene;
  const isMissed = id !== 0 && state.racers[id].finishT === null && isRacing(state);
  const aheadM = at[id] - camera.x;
  if (aheadM < nearestM || !projectPoint(camera, at[id], aside[id], 0)) {
    if (isMissed) display.hidden.push(id);
    return;
  }
  const { x, k } = shown;
  foot.x = x;
  foot.y = shown.y;
  foot.k = k;
  if (isMissed && (x < -0.3 * k || x > w + 0.3 * k)) display.hidden.push(id);
  if (x < -2 * k || x > w + 2 * k) return;
  // Racers close to the camera are translucent if they would hide the rider.
  const isBefore = Math.abs(aside[id] - aside[0]) < 0.9;
  const alpha = isBefore
    ? 0.45 + 0.55 * clamp((aheadM - nearestM) / 1.2, 0, 1)
    : clamp((aheadM - nearestM) / 0.3, 0, 1);
  ctx.globalAlpha = alpha;
  drawRacerShadow(ctx, scene, id);
  if (id === 0) drawAura(ctx, scene, state);
  ctx.globalAlpha = alpha;
  fillPose(scene, state, id);
  sight.behindM = aheadM;
  sight.aboveM = camera.hgt;
  sight.asideM = aside[id] - camera.lat;
  drawSprintRider(ctx, foot, sight, racerLooks[id], pose);
  ctx.globalAlpha = 1;
  if (id !== 0 && k > 6 && x >= 0 && x <= w) drawLabels(ctx, scene, id);
}

function fillPose(
  { standing, low, effort, joy, dark, time }: SprintScene,
  { racers, phase, raceT }: SprintState,
  id: number,
): void {
  pose.crank = racers[id].crank;
  pose.standing = standing[id];
  pose.low = low[id];
  pose.effort = effort[id];
  pose.joy = joy[id];
  pose.ready = phase === "lights" ? 1 : phase === "race" ? clamp(1 - 2 * raceT, 0, 1) : 0;
  pose.bib = bibs[id];
  pose.dark = dark;
  pose.time = time;
  pose.blinkPhase = 3 * id;
}

/**
 * Outline of a racer's shadow: metres along the road and to the right, from the wheel or, if `end` is true, from the
 * shadow's far end. The sun is low, ahead and to the right.
 */
const shadowOutline: readonly (readonly [alongM: number, asideM: number, end: boolean])[] = [
  [0.15, -0.06, false],
  [-0.45, -0.28, false],
  [0.25, -0.5, true],
  [0, -0.44, true],
  [0.15, -0.16, true],
  [-0.45, 0.02, false],
  [0.15, 0.06, false],
];

export function drawRacerShadow(ctx: Ctx, { camera, at, aside, palette }: SprintScene, id: number): void {
  const endM = Math.max(at[id] - 1.6, camera.x + roadM.nearest + 0.05);
  if (at[id] - 0.45 - camera.x < roadM.nearest) return;
  ctx.fillStyle = palette.shadow;
  ctx.beginPath();
  for (const [alongM, asideM, isEnd] of shadowOutline) {
    projectPoint(camera, (isEnd ? endM : at[id]) + alongM, aside[id] + asideM, 0);
    ctx.lineTo(shown.x, shown.y);
  }
  ctx.fill();
}

/** Draws the glow around the rider during a boost or a slingshot. */
function drawAura(ctx: Ctx, { pictures }: SprintScene, state: SprintState): void {
  const { x, y, k } = foot;
  const isBoosting = state.boostT > 0;
  const strength = isBoosting ? 0.5 : 0.35 * slingLeft(state);
  if (strength <= 0 || !pictures) return;
  ctx.globalAlpha = strength;
  ctx.drawImage((isBoosting ? pictures.boostGlow : pictures.slingGlow).image, x - 1.2 * k, y - 2 * k, 2.4 * k, 2.4 * k);
}

/** Tenths of a metre by which the rider leads. */
const gapText = new NumberText((tenths) => `${tenths >= 0 ? "▼" : "▲"} ${formatNumber(Math.abs(tenths) / 10, 1)} m`);

/**
 * Draws the name of a racer and, in a duel, the gap to the rider. Places are left out: next to the numbers on their
 * backs, two numbers would contradict each other.
 */
function drawLabels(ctx: Ctx, scene: SprintScene, id: number): void {
  const { k } = foot;
  tag.size = Math.round(clamp(0.16 * k, 11, 18));
  // Above the head of the racer who was just drawn, which is further ahead than their rear wheel.
  tag.x = foot.x + k * seenX[joint.head];
  tag.y = foot.y - k * (seenY[joint.head] + 0.2) - tag.size;
  drawTag(ctx, scene, racerName(id), 800, "rgba(9,13,22,0.72)", playerColours[id]);
  if (id !== scene.duelId || scene.isPreview) return;
  const lead = Math.round(10 * (scene.at[0] - scene.at[id]));
  const pulse = scene.calm ? 1 : 1 + 0.05 * Math.sin(10 * scene.time);
  const gapSize = clamp(0.2 * k, 11, 22);
  tag.y -= 0.9 * tag.size + 1.1 * gapSize;
  tag.size = Math.round(2 * gapSize * pulse) / 2;
  drawTag(ctx, scene, gapText.of(lead), 900, lead >= 0 ? "rgba(30,150,90,0.92)" : "rgba(200,50,40,0.92)", "#ffffff");
}

/** Tags of this frame: left and right edge, middle row and height of each, one after the other. */
const tags = new Float32Array(4 * 8);
let tagCount = 0;

/** Moves a tag up until it covers no other one, and notes its place. Returns its middle row. */
function freeRow(left: number, right: number, y: number, height: number): number {
  let row = y;
  for (let i = 0; i < 4 * tagCount; i += 4) {
    if (left < tags[i + 1] && right > tags[i] && Math.abs(row - tags[i + 2]) < (height + tags[i + 3]) / 2)
      row = tags[i + 2] - (height + tags[i + 3]) / 2 - 1;
  }
  const at = 4 * tagCount++;
  tags[at] = left;
  tags[at + 1] = right;
  tags[at + 2] = row;
  tags[at + 3] = height;
  return row;
}

/** The tag that is being written: its middle, and the size of its letters. */
const tag = { x: 0.5, y: 0.5, size: 0.5 };

/** Draws a text in a pill that stays within the picture, and clear of the others. */
function drawTag(ctx: Ctx, { w }: SprintScene, text: string, weight: number, fill: string, ink: string): void {
  const { x, y: wantedY, size } = tag;
  // Whole pixels, because fractions would be garbage in each call.
  const width = 2 * Math.round((hudTextWidth(ctx, text, size, weight) + 1.1 * size) / 2);
  const middle = Math.round(clampCentre(x, width, w, 4));
  const y = freeRow(middle - width / 2, middle + width / 2, Math.round(wantedY), Math.round(1.6 * size));
  roundRectPath(ctx, middle - width / 2, y - 0.8 * size, width, 1.6 * size, 0.8 * size);
  ctx.fillStyle = fill;
  ctx.fill();
  ctx.font = hudFont(size, weight);
  ctx.textAlign = "center";
  ctx.textBaseline = "middle";
  ctx.fillStyle = ink;
  ctx.fillText(text, middle, y + 0.05 * size);
}
