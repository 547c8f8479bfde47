import { mixVec, setVec, vec, type CameraWorld, type Subject, type Vec } from "./cameraRecords";
import { keepClear, pullIn } from "./clearance";

interface Plan {
  side: -1 | 1;
  radius: number;
  height: number;
}

const first: Plan = { side: 1, radius: 1, height: 1 };
const candidates: readonly Plan[] = [
  [1, 1, 1],
  [-1, 1, 1],
  [1, 0.6, 1],
  [-1, 0.6, 1],
  [1, 1, 1.8],
  [-1, 1, 1.8],
  [1, 0.35, 0.7],
  [-1, 0.35, 0.7],
].map(([side, radius, height]) => ({ side: side as -1 | 1, radius, height }));
const trial = vec();

/** Swings down from ahead of the rider to behind them, on the side where nothing is in the way. */
export class FlyIn {
  #plan: { atM: number; plan: Plan } | undefined;

  end(): void {
    this.#plan = undefined;
  }

  /** Where the camera is at a progress of 0 to 1, on its way to `goal`. */
  place(progress: number, subject: Subject, head: Vec, goal: Vec, world: CameraWorld, out: Vec): Vec {
    const { distM } = subject.input;
    if (!this.#plan || Math.abs(distM - this.#plan.atM) >= 20)
      this.#plan = { atM: distM, plan: choose(subject, head, goal, world) };
    return placeOn(this.#plan.plan, progress, subject, head, goal, out);
  }
}

function placeOn(
  { side, radius, height }: Plan,
  progress: number,
  { point: { dirX, dirZ }, y }: Subject,
  head: Vec,
  goal: Vec,
  out: Vec,
): Vec {
  const left = 1 - progress;
  const angle = 2.4 * left;
  const radiusM = 6 + 26 * radius * left;
  const [along, across] = [-Math.cos(angle) * radiusM, Math.sin(angle) * side * radiusM];
  setVec(
    out,
    head.x + dirX * along - dirZ * across,
    y + 2.3 + 14 * height * left,
    head.z + dirZ * along + dirX * across,
  );
  mixVec(out, goal, progress);
  return out;
}

function choose(subject: Subject, head: Vec, goal: Vec, world: CameraWorld): Plan {
  if (!world.blocked) return first;
  let [best, fewest] = [first, Infinity];
  for (const plan of candidates) {
    let hidden = 0;
    for (let i = 0; i < 5; i++) {
      placeOn(plan, i * 0.2, subject, head, goal, trial);
      keepClear(trial, world, { roadY: subject.y, riderY: subject.y, inTunnel: false });
      if (pullIn(trial, head, world)) hidden++;
    }
    if (hidden < fewest) [best, fewest] = [plan, hidden];
    if (fewest === 0) break;
  }
  return best;
}
