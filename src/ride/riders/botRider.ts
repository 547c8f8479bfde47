import { clamp, finiteOr } from "../../core/numbers";
import { seededRandom } from "../../core/random";
import { defaultRiderModel, positionWeights, seaLevelAirDensity, type RiderModel } from "../../core/riderModel";
import { integrateSpeed, powerAtSpeed, speedForPower } from "../../core/ridePhysics";
import { gapSpeed } from "../../online/groups/event/nearbyRiders";
import type { CourseMark, RiderSnapshot, RiderSource } from "../../world/records";
import { botProfile, type BotProfile, type BotSpec } from "./botRoster";
import { BotSteering, homeLateral, type BotCommand } from "./botSteering";
import { BotSurges, type SurgeKind } from "./botSurges";
import type { Draft } from "./drafting";
import { restsAtM, rollingOut, rollsOutMs2 } from "./rollingOut";
import { emptySnapshot } from "./selfRider";
import { cornerBrakeTarget, nextStanding, wheelRadiusM } from "./riderMotion";

export interface BotRoad {
  /** Length of one lap, 0 on a course without laps. */
  lapM?: number;
  marks?: readonly CourseMark[];
  /** Highest speed for the corners ahead of a distance, in m/s. */
  cornerLimit?: (distanceM: number) => number;
}

const turn = 2 * Math.PI;
const bikeKg = 8;
const rollsOutM = 25;

/** A computer rider: legs, lungs and a will of its own, on the same physics as everybody else. */
export class BotRider implements RiderSource {
  readonly kind = "bot";
  readonly id: string;
  readonly name: string;
  readonly profile: BotProfile;
  readonly ftpW: number;
  readonly snapshot: RiderSnapshot & Required<Pick<RiderSnapshot, "crankRad" | "wheelRad" | "standing">>;
  /**
   * Power for the display, without the ups and downs of single seconds. Beyond the finish line it stays as it was
   * there.
   */
  shownW = 0;
  readonly #alone: RiderModel;
  readonly #sheltered: RiderModel;
  readonly #surges: BotSurges;
  readonly #steering: BotSteering;
  readonly #road: Required<Omit<BotRoad, "cornerLimit">> & Pick<BotRoad, "cornerLimit">;
  /**
   * Time and length of the current step. They are kept here because numbers that are passed from call to call leave
   * garbage.
   */
  readonly #now = { timeS: 0.1, stepS: 0.1 };
  #gradePct = 0;
  #finishedAtS: number | null = null;
  #draft = 0;
  #saving = 0;
  #effort = 1;
  #command: BotCommand | undefined;
  #reserveJ = 0;
  #cadence = 0;

  /** `gradeAt` is in percent. */
  constructor(
    readonly spec: BotSpec,
    private readonly gradeAt: (distanceM: number) => number,
    private readonly totalM: number,
    road: BotRoad = {},
  ) {
    const { id, name, wkg, riderKg, startM, seed, lane } = spec;
    this.id = id;
    this.name = name;
    this.profile = botProfile(spec);
    // It rides at 80 % of what it could hold for an hour.
    this.ftpW = (wkg * riderKg) / 0.8;
    this.#road = { lapM: 0, marks: [], ...road };
    this.#alone = { ...defaultRiderModel, massKg: riderKg + bikeKg };
    this.#sheltered = { ...this.#alone };
    this.#surges = new BotSurges(this.profile, { ...this.#road, totalM }, seededRandom(seed));
    this.#steering = new BotSteering(homeLateral(lane), seed);
    this.#reserveJ = this.profile.reserveJ;
    this.#cadence = this.profile.cadence;
    this.snapshot = Object.assign(emptySnapshot(), {
      distM: startM,
      lateralM: homeLateral(lane),
      crankRad: (seed % 628) / 100,
      wheelRad: 0,
      standing: false,
    });
  }

  get draft(): number {
    return this.#draft;
  }
  get saving(): number {
    return this.#saving;
  }
  get effort(): number {
    return this.#effort;
  }
  get surge(): SurgeKind | null {
    return this.#surges.kind;
  }
  /** Share that is left of the energy above its threshold, 0 to 1. */
  get reserve(): number {
    return this.#reserveJ / this.profile.reserveJ;
  }

  setDraft({ factor, saving }: Readonly<Draft>): void {
    this.#draft = clamp(finiteOr(factor, 0), 0, 1);
    this.#saving = clamp(finiteOr(saving, 0), 0, 0.5);
  }

  setEffort(effort: number): void {
    this.#effort = clamp(finiteOr(effort, 1), 0.8, 1.25);
  }

  /** Sets what the next update does. */
  command(command: BotCommand): void {
    this.#command = command;
  }

  takeSurge(): SurgeKind | null {
    return this.#surges.take();
  }

  maxPower(): number {
    const cap = this.surge === "sprint" ? 2.6 : 1.7;
    return this.ftpW * (0.97 + (cap - 0.97) * clamp((this.reserve - 0.02) / 0.15, 0, 1));
  }

  /** When it crossed the finish line, or will at this speed. */
  get atLineS(): number {
    const { distM, speedMs } = this.snapshot;
    return this.#finishedAtS ?? this.#now.timeS + (this.totalM - distM) / gapSpeed(speedMs);
  }

  /** Speed that it would ride here on its own. */
  ownSpeed(timeS: number): number {
    const gradePct = this.gradeAt(this.snapshot.distM);
    return speedForPower(this.#alone, this.wantPower(gradePct, timeS), gradePct);
  }

  update(stepS: number, timeS: number): RiderSnapshot {
    const snap = this.snapshot;
    this.#now.timeS = timeS;
    this.#now.stepS = clamp(finiteOr(stepS, 0), 0, 0.5);
    const command = this.#command;
    this.#command = undefined;
    if (snap.finished) {
      const endM = this.totalM + rollsOutM;
      const freeM = Math.min(endM, command ? restsAtM(command.blockM, command.blockV) : Infinity) - snap.distM;
      this.#move(rollingOut(snap.speedMs, this.#now.stepS, rollsOutMs2, freeM), command);
      snap.distM = Math.min(endM, snap.distM);
      snap.powerW = this.#gradePct = 0;
      this.#show(command);
      return snap;
    }
    const gradePct = (this.#gradePct = this.gradeAt(snap.distM));
    this.#surges.update(timeS, snap.distM, gradePct, this.reserve);
    this.#sheltered.rhoKgM3 = seaLevelAirDensity * (1 - this.#saving);
    // Speed that the pack asks for, infinite while it rides as it likes.
    const wishMs = command && !this.surge ? Math.max(0, command.vDes) : Infinity;
    const likedW = wishMs === Infinity ? this.wantPower(gradePct, timeS) : Infinity;
    // Even in a sprint it eases off before it rides into the wheel ahead.
    const paceMs = command ? Math.min(wishMs, easingInMs(command, snap.distM)) : wishMs;
    const neededW = Math.min(likedW, this.#powerFor(paceMs, gradePct));
    const cornerWish = this.#cornerBrake();
    const powerW = cornerWish > 0 || neededW < 25 ? 0 : Math.min(neededW, this.maxPower());
    // Without pedalling it would still be too fast for the pack.
    const paceWish = neededW < 0 ? clamp(0.5 * (snap.speedMs - paceMs - 0.3), 0, 0.6) : 0;
    snap.powerW = powerW;
    this.#spend();
    this.#move(
      integrateSpeed(
        this.#sheltered,
        snap.speedMs,
        powerW,
        gradePct,
        this.#now.stepS,
        0,
        Math.max(paceWish, cornerWish),
      ),
      command,
    );
    this.#show(command);
    if (snap.distM >= this.totalM) {
      snap.finished = true;
      this.#finishedAtS = timeS;
    }
    return snap;
  }

  wantPower(gradePct: number, timeS: number): number {
    const {
      spec: { wkg, riderKg, seed },
      profile: { form, vary },
    } = this;
    const variation = 1 + vary * (0.65 * Math.sin(0.21 * timeS + seed) + 0.35 * Math.sin(0.83 * timeS + 2 * seed));
    const power = wkg * riderKg * form * variation * terrainFactor(gradePct, this.#effort) * this.#effort;
    return Math.min(this.maxPower(), this.surge ? Math.max(power, this.ftpW * this.#surges.factor) : power);
  }

  /** Power that reaches a speed in about 1.6 s; negative where the bike would have to be held back. */
  #powerFor(wantedMs: number, gradePct: number): number {
    if (wantedMs === Infinity) return Infinity;
    const model = this.#sheltered;
    const inertiaKg = model.massKg + (model.rotKg ?? 1.4);
    return (
      powerAtSpeed(model, wantedMs, gradePct) +
      (inertiaKg * (wantedMs - this.snapshot.speedMs) * Math.max(wantedMs, 1)) / (1.6 * model.drivetrainEff)
    );
  }

  #cornerBrake(): number {
    const { cornerLimit } = this.#road;
    if (!cornerLimit) return 0;
    const { speedMs, distM } = this.snapshot;
    return cornerBrakeTarget(speedMs, Math.min(cornerLimit(distM), cornerLimit(distM + speedMs)));
  }

  /** Above the threshold it lives on its reserve, which fills again slowly. */
  #spend(): void {
    const over = this.snapshot.powerW - this.ftpW;
    this.#reserveJ = clamp(
      this.#reserveJ - (over > 0 ? over : 0.35 * over) * this.#now.stepS,
      0,
      this.profile.reserveJ,
    );
  }

  /** Moves along the road, but never through the wheel ahead. */
  #move(speedMs: number, command: BotCommand | undefined): void {
    const snap = this.snapshot;
    const stepS = this.#now.stepS;
    const fromM = snap.distM;
    snap.speedMs = speedMs;
    snap.distM += speedMs * stepS;
    if (!command || snap.distM <= command.blockM) return;
    snap.speedMs = Math.min(speedMs, Math.max(0, command.blockV));
    // Somebody who got beside that wheel falls back instead of standing still.
    snap.distM = Math.max(command.blockM, fromM + Math.max(0, snap.speedMs - 1) * stepS);
  }

  #show(command: BotCommand | undefined): void {
    const snap = this.snapshot;
    const { powerW } = snap;
    const stepS = this.#now.stepS;
    const gradePct = this.#gradePct;
    if (!snap.finished) this.shownW += (powerW - this.shownW) * Math.min(1, stepS / 3);
    this.#steering.update(this.#now, snap, command);
    this.#turnLegs();
    snap.crankRad = (snap.crankRad + (this.#cadence / 60) * turn * stepS) % turn;
    snap.wheelRad = (snap.wheelRad + (snap.speedMs / wheelRadiusM) * stepS) % turn;
    snap.standing = nextStanding(snap.standing, powerW, this.#cadence, gradePct, this.ftpW);
    positionWeights(snap.speedMs, gradePct, snap);
    if (this.surge === "sprint") snap.drops = 1;
  }

  #turnLegs(): void {
    const {
      snapshot,
      snapshot: { powerW },
      profile: { cadence, sprint },
    } = this;
    const gradePct = this.#gradePct;
    let target = 0;
    if (powerW > 0 && this.surge === "sprint") {
      target = cadence < 80 ? cadence + 18 : 106 + 4 * sprint;
    } else if (powerW > 0) {
      const climbing = gradePct > 2 ? Math.min(16, 3.2 * (gradePct - 2)) : 0;
      target =
        cadence + 3 * Math.sin(this.spec.seed + 0.01 * snapshot.distM) - climbing + (this.surge === "attack" ? 4 : 0);
    }
    this.#cadence += (target - this.#cadence) * Math.min(1, this.#now.stepS / (target === 0 ? 0.4 : 1.2));
    if (target === 0 && this.#cadence < 3) this.#cadence = 0;
    snapshot.cadenceRpm = this.#cadence;
  }
}

/** Highest speed behind the wheel ahead: the further away that still is, the faster it may come closer. */
const easingInMs = ({ blockM, blockV }: BotCommand, distM: number) =>
  Math.max(0, blockV) + 0.5 * Math.max(0, blockM - distM);

/**
 * Factor on the power: higher uphill, unless `effort` asks for less, and low or none downhill, where the bike rolls.
 */
function terrainFactor(gradePct: number, effort: number): number {
  if (gradePct > 2) return effort < 1 ? 1 : 1 + Math.min(0.16, 0.03 * (gradePct - 2));
  return gradePct < -5 ? 0 : gradePct < -3.5 ? 0.15 : gradePct < -1.5 ? 0.6 : 1;
}
