import { lerp, smoothUnit } from "../../core/easing";
import { clamp } from "../../core/numbers";
import { speedForPower } from "../../core/ridePhysics";
import type { RiderModel } from "../../core/riderModel";
import { GameRandom } from "../kit/gameRandom";
import type { GameConfig } from "../records";
import { avalancheConstants, type AvalancheLevel } from "./avalancheLevels";
import { obstacleStates, type AvalancheObstacle, type AvalanchePickup } from "./avalancheState";

const { maxCourseM } = avalancheConstants;
const shortestCourseM = 300;
/** Metres over which one grade turns into the next. */
const easeM = 35;

/** Makes the grades of the course in %, one for each metre, beginning with the lowest. */
export function avalancheGradeProfile(
  { grades: [low, high] }: AvalancheLevel,
  { seed, minGradePct, maxGradePct }: GameConfig,
): Float32Array {
  const random = new GameRandom(seed ^ 2586);
  const grades = new Float32Array(maxCourseM + 1);
  const [lowest, highest] = [clamp(low, minGradePct, maxGradePct), clamp(high, minGradePct, maxGradePct)];
  let grade = lowest;
  for (let start = 0; start <= maxCourseM;) {
    const lengthM = random.range(70, 190);
    const target = start < 60 ? lowest : random.range(lowest, highest);
    for (let n = 0; n < lengthM && start + n <= maxCourseM; n++)
      grades[start + n] = lerp(grade, target, smoothUnit(n / easeM));
    start += Math.ceil(lengthM);
    grade = target;
  }
  return grades;
}

/** How far somebody gets who holds `ftpW` for `durationS`, in whole metres, from `shortestCourseM` to `maxCourseM`. */
export function avalancheCourseLength(
  grades: Float32Array,
  rider: RiderModel,
  ftpW: number,
  durationS: number,
): number {
  const speeds = new Map<number, number>();
  let elapsedS = 0;
  for (let metre = 0; metre < maxCourseM; metre++) {
    const tenths = Math.round(10 * grades[metre]);
    let speed = speeds.get(tenths);
    if (speed === undefined) {
      speed = speedForPower(rider, ftpW, tenths / 10);
      speeds.set(tenths, speed);
    }
    elapsedS += 1 / Math.max(0.5, speed);
    if (elapsedS >= durationS) return Math.max(shortestCourseM, metre);
  }
  return maxCourseM;
}

export function avalancheAltitudes(grades: Float32Array, length: number): Float32Array {
  const alts = new Float32Array(length + 2);
  for (let i = 1; i < alts.length; i++) alts[i] = alts[i - 1] + grades[Math.min(maxCourseM, i - 1)] / 100;
  return alts;
}

/** Places obstacles and pickups on the road. Changing the order of the random calls would change every course. */
export function avalancheThings(
  length: number,
  { obstacleEvery, pairChance }: AvalancheLevel,
  seed: number,
): { obstacles: AvalancheObstacle[]; pickups: AvalanchePickup[] } {
  const random = new GameRandom(seed ^ 3054);
  const obstacles: AvalancheObstacle[] = [];
  const block = (x: number) =>
    obstacles.push({ x, kind: random.chance(0.5) ? "rock" : "log", state: obstacleStates.ahead });
  for (let x = 80; x < length - 60; x += random.range(...obstacleEvery)) {
    block(x);
    if (x > 150 && random.chance(pairChance)) block(x + random.range(10, 13));
  }
  const blocked = (x: number, withinM: number) => obstacles.some((obstacle) => Math.abs(obstacle.x - x) < withinM);

  const pickups: AvalanchePickup[] = [];
  for (let start = 40; start < length - 30; start += random.range(45, 90)) {
    const high = random.chance(0.3);
    const count = random.int(3, 6);
    for (let k = 0; k < count; k++) {
      const x = start + 3.2 * k;
      if (!blocked(x, 6)) pickups.push({ x, kind: "gem", high, taken: false });
    }
  }
  for (let x = 220; x < length - 80; x += random.range(260, 380)) {
    pickups.push({
      x: blocked(x, 10) ? x + 15 : x,
      kind: random.chance(0.5) ? "freeze" : "wind",
      high: false,
      taken: false,
    });
  }
  return { obstacles, pickups: pickups.sort((a, b) => a.x - b.x) };
}
