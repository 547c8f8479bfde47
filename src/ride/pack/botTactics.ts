import { clamp } from "../../core/numbers";
import type { RiderSnapshot } from "../../world/records";
import type { BotRider } from "../riders/botRider";
import { clampToLane, homeLateral, innerLateralM, outerLateralM, type BotCommand } from "../riders/botSteering";
import { noRoom, roomAround, type Dodge, type Member, type Room } from "./room";

/** Filled again for each computer rider in each frame. */
export interface PackMoment {
  timeS: number;
  stepS: number;
  self: RiderSnapshot;
  /** Everybody else on the same road. */
  others: readonly Member[];
  /** Across the road at this rider, in m/s. */
  crossWindMs: number;
}

const longestMoveS = 40;

/** How one computer rider behaves in the pack: whom it follows, when it leads, swings off, passes and makes room. */
export class BotTactics {
  role: "ride" | "swing" | "pass" = "ride";
  dodge: -1 | 0 | 1 = 0;
  dodgeLat = 0;
  /** The speed that it would ride alone. */
  ownMs = 0;
  #ownAtS = -1e9;
  #frontSinceS = -1;
  #leadsForS = 30;
  #passOf: Member["snap"] | null = null;
  #passLat = 0;
  #roleSinceS = 0;
  #swing = { lateralM: 0, speedMs: 0 };
  #fasterS = 0;
  #onSelfS = 0;
  /** Of the line that it rides in. */
  #lineLat = 0;
  /** Filled again in every frame. */
  readonly #command: BotCommand & Room = { ...noRoom(), vDes: Infinity, aimLat: 0, urgent: false };

  /** `strength` compares it with the pack: about 1. */
  constructor(private readonly bot: BotRider, private readonly strength: number, private readonly random: () => number) {
    this.#lineLat = homeLateral(bot.spec.lane);
  }

  /** Solving for a speed is costly: twice a second is enough. */
  refreshOwnSpeed(timeS: number): void {
    if (timeS - this.#ownAtS < 0.5) return;
    this.ownMs = this.bot.ownSpeed(timeS);
    this.#ownAtS = timeS;
  }

  plan(own: Member, moment: PackMoment): BotCommand {
    roomAround(own, moment.others, moment.self, this.#command);
    this.dodge = 0;
    this.#decide(own.snap, moment);
    return this.#command;
  }

  #decide(snap: RiderSnapshot, moment: PackMoment): void {
    const { fromSelf, fromNeighbour } = this.#command;
    if (snap.finished) return this.#aim(Infinity, snap.lateralM);
    if (fromSelf) {
      this.#ride();
      return this.#dodgeTo(fromSelf, Math.max(snap.speedMs, moment.self.speedMs + 0.3));
    }
    if (fromNeighbour) return this.#dodgeTo(fromNeighbour, snap.speedMs);
    if (this.role === "swing" && this.#swingOff(snap, moment)) return;
    if (this.role === "pass" && this.#pass(snap, moment)) return;
    const wheel = nearestWheel(snap, moment);
    if (wheel) this.#follow(snap, wheel, moment);
    else this.#lead(snap, moment);
  }

  #aim(vDes: number, aimLat: number, urgent = false): void {
    this.#command.vDes = vDes;
    this.#command.aimLat = aimLat;
    this.#command.urgent = urgent;
  }

  #ride(): void {
    this.role = "ride";
    this.#frontSinceS = -1;
  }

  #dodgeTo({ dir, lateralM }: Dodge, vDes: number): void {
    this.#lineLat = this.dodgeLat = lateralM;
    this.dodge = dir;
    this.#aim(vDes, lateralM, true);
  }

  /** Beside the line and a little slower, until it has passed. Returns whether it goes on. */
  #swingOff(snap: RiderSnapshot, { timeS, others }: PackMoment): boolean {
    const { lateralM, speedMs } = this.#swing;
    let nearest: RiderSnapshot | undefined;
    let lastM = Infinity;
    let firstM = -Infinity;
    for (const { snap: other, tactics } of others) {
      const aheadM = other.distM - snap.distM;
      if (Math.abs(aheadM) > 25 || Math.abs(other.lateralM - lateralM) <= 0.5 || (tactics?.role ?? "ride") !== "ride") continue;
      if (!nearest || Math.abs(aheadM) < Math.abs(nearest.distM - snap.distM)) nearest = other;
      lastM = Math.min(lastM, other.distM);
      firstM = Math.max(firstM, other.distM);
    }
    const sinceS = timeS - this.#roleSinceS;
    if (nearest && snap.distM >= lastM - 1 && (firstM > snap.distM - 1 || sinceS < 8) && sinceS < longestMoveS) {
      this.#aim(Math.max(nearest.speedMs - 0.7, 0.8 * speedMs), lateralM);
      return true;
    }
    this.#ride();
    if (nearest && nearest.distM < snap.distM) this.#lineLat = nearest.lateralM;
    return false;
  }

  /** Returns whether it goes on. */
  #pass(snap: RiderSnapshot, { timeS }: PackMoment): boolean {
    const passed = this.#passOf;
    if (passed?.visible && snap.distM - passed.distM < 3 && timeS - this.#roleSinceS < longestMoveS) {
      this.#aim(this.bot.surge ? Infinity : passed.speedMs + 1.3, this.#passLat);
      return true;
    }
    this.#ride();
    this.#lineLat = passed?.visible ? passed.lateralM : snap.lateralM;
    this.#fasterS = 0;
    return false;
  }

  #lead(snap: RiderSnapshot, { timeS, stepS, others }: PackMoment): void {
    if (!hasFollower(snap, others)) {
      this.#frontSinceS = -1;
      const home = homeLateral(this.bot.spec.lane);
      this.#lineLat += clamp(home - this.#lineLat, -0.05 * stepS, 0.05 * stepS);
      return this.#aim(Infinity, this.#lineLat);
    }
    if (this.#frontSinceS < 0) {
      this.#frontSinceS = timeS;
      this.#leadsForS = (20 + 35 * clamp((this.strength - 0.85) / 0.3, 0, 1)) * (0.8 + 0.4 * this.random());
    }
    if (timeS - this.#frontSinceS <= this.#leadsForS || this.bot.surge) return this.#aim(Infinity, this.#lineLat);
    const left = snap.lateralM - 1.1;
    this.#swing = { lateralM: left >= innerLateralM ? left : Math.min(outerLateralM, snap.lateralM + 1.1), speedMs: snap.speedMs };
    this.role = "swing";
    this.#roleSinceS = timeS;
    this.#frontSinceS = -1;
    this.#aim(Math.max(0, snap.speedMs - 0.7), this.#swing.lateralM);
  }

  #follow(snap: RiderSnapshot, { snap: wheel, bot, tactics }: Member, moment: PackMoment): void {
    const { self, stepS, crossWindMs } = moment;
    const gapM = wheel.distM - snap.distM;
    const isSelf = wheel === self;
    this.#frontSinceS = -1;
    this.#onSelfS = isSelf && gapM < 5 ? this.#onSelfS + stepS : 0;
    const paceMs = bot && tactics instanceof BotTactics ? Math.max(wheel.speedMs, tactics.ownMs) : wheel.speedMs;
    this.#fasterS = this.ownMs > paceMs + 1.4 ? this.#fasterS + stepS : 0;

    const wantsPast = this.bot.surge !== null || this.#fasterS > 3 || (isSelf && this.#onSelfS > 45 && this.bot.reserve > 0.5);
    const side = wantsPast && gapM < 10 ? freeSide(snap, wheel, moment.others) : undefined;
    if (side !== undefined) {
      this.role = "pass";
      this.#passOf = wheel;
      this.#passLat = side;
      this.#roleSinceS = moment.timeS;
      this.#onSelfS = this.#fasterS = 0;
      return this.#aim(this.bot.surge ? Infinity : wheel.speedMs + 1.3, side);
    }
    this.#lineLat = wheel.lateralM;
    // Out of the wind, a little beside the wheel.
    const aimLat = wheel.lateralM + clamp(0.1 * crossWindMs, -0.45, 0.45);
    if (gapM > 7) return this.#aim(Infinity, aimLat);
    this.#aim(Math.max(0, wheel.speedMs + clamp((gapM - (isSelf ? 2.4 : 2)) * 0.5, -2, 1.5)), aimLat);
  }
}

function hasFollower(snap: RiderSnapshot, others: readonly Member[]): boolean {
  for (const { snap: other } of others) {
    const behindM = snap.distM - other.distM;
    if (behindM >= 0.3 && behindM <= 4.5 && Math.abs(other.lateralM - snap.lateralM) <= 1) return true;
  }
  return false;
}

function nearestWheel(snap: RiderSnapshot, { others }: PackMoment): Member | undefined {
  let nearest: Member | undefined;
  for (const other of others) {
    const aheadM = other.snap.distM - snap.distM;
    if (aheadM <= 0.3 || aheadM > 22 || Math.abs(other.snap.lateralM - snap.lateralM) > 2.6) continue;
    if (other.snap.finished || (other.tactics?.role ?? "ride") !== "ride") continue;
    if (!nearest || other.snap.distM < nearest.snap.distM) nearest = other;
  }
  return nearest;
}

/** Where a rider gets past a wheel, on the left first. */
function freeSide(snap: RiderSnapshot, wheel: RiderSnapshot, others: readonly Member[]): number | undefined {
  return [wheel.lateralM - 1.15, wheel.lateralM + 1.15].find((lateralM) => clampToLane(lateralM) === lateralM
    && !others.some(({ snap: other }) => other !== wheel && other.distM > snap.distM - 2.5 && other.distM < wheel.distM + 6
      && Math.abs(other.lateralM - lateralM) < 0.85));
}
