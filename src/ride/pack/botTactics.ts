import { clamp } from "../../core/numbers";
import type { RiderSnapshot } from "../../world/records";
import type { BotRider } from "../riders/botRider";
import { clampToLane, homeLateral, innerLateralM, outerLateralM, type BotCommand } from "../riders/botSteering";
import {
  alongsideM,
  behindM,
  besideLineM,
  noRoom,
  roomAround,
  wheelFromM,
  type Dodge,
  type Member,
  type Room,
} from "./room";
import { freeSide, hasFollower, wheelAhead, wheelToM } from "./wheels";

/** What a computer rider knows of the pack in one frame. The same record is filled again for each of them. */
export interface PackMoment {
  timeS: number;
  stepS: number;
  self: RiderSnapshot;
  /** Everybody else on the same road. */
  others: readonly Member[];
  /** Wind across the road at this rider, in m/s. */
  crossWindMs: number;
}

type Role = NonNullable<Member["tactics"]>["role"];

const longestMoveS = 40;
/** How much slower than the others somebody rides to let them past. */
const slowerMs = 0.7;
const passesMs = 1.3;
/** Distance beside the line at which somebody falls back along it. */
const swingM = 1.1;

/** How one computer rider behaves in the pack: whom it follows, when it leads, swings off, passes and makes room. */
export class BotTactics {
  /**
   * What it is doing. All but `ride` last until they are done: `swing` after a lead, `pass`, and `yield` to let the
   * rider by.
   */
  role: Role = "ride";
  dodge: -1 | 0 | 1 = 0;
  dodgeLat = 0;
  /** Place across the road of the line that it rides in, or is on its way to. */
  lineLat = 0;
  wheel: Member | undefined;
  /** The speed that it would ride alone. */
  ownMs = 0;
  #ownAtS = -1e9;
  #frontSinceS = -1;
  #leadsForS = 30;
  #passOf: Member["snap"] | null = null;
  #passLat = 0;
  #roleSinceS = 0;
  #swingLat = 0;
  #fasterS = 0;
  #onSelfS = 0;
  /** Filled again in every frame. */
  readonly #command: BotCommand & Room = { ...noRoom(), vDes: Infinity, aimLat: 0, urgent: false };

  /** `strength` compares its power per kilogram with the pack's mean: about 1. */
  constructor(
    private readonly bot: BotRider,
    private readonly strength: number,
    private readonly random: () => number,
  ) {
    this.lineLat = homeLateral(bot.spec.lane);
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
    this.#decide(own, moment);
    return this.#command;
  }

  #decide(own: Member, moment: PackMoment): void {
    const { snap } = own;
    const { fromSelf, besideSelf, fromNeighbour } = this.#command;
    if (snap.finished) return this.#aim(Infinity, snap.lateralM);
    const passesSelf = this.role === "pass" && this.#passOf === moment.self;
    if (fromSelf && !passesSelf) this.#giveWay(fromSelf.lateralM, moment.timeS);
    else if (besideSelf && this.role === "ride") this.#partFromSelf(snap, moment);
    if (this.role === "yield" && this.#letBy(own, moment)) return;
    if (fromNeighbour) return this.#dodgeTo(fromNeighbour, snap.speedMs);
    if (this.role === "swing" && this.#swingOff(own, moment)) return;
    if (this.role === "pass" && this.#goPast(own, moment)) return;
    this.wheel = wheelAhead(own, moment.others, this.wheel);
    if (this.wheel) this.#follow(own, this.wheel, moment);
    else this.#lead(own, moment);
  }

  #aim(vDes: number, aimLat: number, urgent = false): void {
    this.#command.vDes = vDes;
    this.#command.aimLat = aimLat;
    this.#command.urgent = urgent;
  }

  #take(role: Role, timeS: number): void {
    this.role = role;
    this.#roleSinceS = timeS;
    this.#frontSinceS = -1;
    this.wheel = undefined;
  }

  #dodgeTo({ dir, lateralM }: Dodge, vDes: number): void {
    this.lineLat = this.dodgeLat = lateralM;
    this.dodge = dir;
    this.#aim(vDes, lateralM, true);
  }

  /** Keeps to `lateralM`, but dodges at once where the rider comes closer or somebody else needs the room. */
  #stayAside(vDes: number, lateralM: number): void {
    const dodge = this.#command.fromSelf ?? this.#command.fromNeighbour;
    if (dodge) this.#dodgeTo(dodge, vDes);
    else this.#aim(vDes, lateralM);
  }

  #giveWay(lateralM: number, timeS: number): void {
    if (this.role !== "yield") this.#take("yield", timeS);
    this.lineLat = this.dodgeLat = lateralM;
  }

  #pass(wheel: RiderSnapshot, lateralM: number, timeS: number): void {
    this.#take("pass", timeS);
    this.#passOf = wheel;
    this.#passLat = lateralM;
    this.#onSelfS = this.#fasterS = 0;
  }

  /**
   * At the same speed, two stay side by side for minutes: this one goes past if it is the faster one, and lets the
   * rider by if not.
   */
  #partFromSelf(snap: RiderSnapshot, { self, timeS }: PackMoment): void {
    const lateralM = clampToLane(self.lateralM + 1.2 * Math.sign(snap.lateralM - self.lateralM));
    if (this.ownMs > self.speedMs && this.bot.reserve > 0.5) this.#pass(self, lateralM, timeS);
    else this.#giveWay(lateralM, timeS);
  }

  /** Gets out of the rider's way, then rides slower until the rider is ahead. Returns false once that is over. */
  #letBy({ snap, nextM }: Member, { self, timeS }: PackMoment): boolean {
    const { fromSelf } = this.#command;
    const aheadM = nextM - self.distM;
    if (!fromSelf && (aheadM < -wheelFromM || aheadM > wheelToM || timeS - this.#roleSinceS > longestMoveS)) {
      this.#take("ride", timeS);
      return false;
    }
    const isInTheWay = aheadM > 0 && Math.abs(snap.lateralM - self.lateralM) < alongsideM;
    const paceMs = isInTheWay ? Math.max(snap.speedMs, self.speedMs + 0.3) : self.speedMs - slowerMs;
    this.#stayAside(paceMs, this.dodgeLat);
    return true;
  }

  /** Falls back beside the line after a lead, until the line has passed. Returns false once that is over. */
  #swingOff({ nextM }: Member, { timeS, others }: PackMoment): boolean {
    const lateralM = this.#swingLat;
    let nearest: Member | undefined;
    let lastM = Infinity;
    let firstM = -Infinity;
    for (const other of others) {
      const aheadM = other.nextM - nextM;
      if (
        Math.abs(aheadM) > 25 ||
        Math.abs(other.snap.lateralM - lateralM) <= 0.5 ||
        (other.tactics?.role ?? "ride") !== "ride"
      )
        continue;
      if (!nearest || Math.abs(aheadM) < Math.abs(nearest.nextM - nextM)) nearest = other;
      lastM = Math.min(lastM, aheadM);
      firstM = Math.max(firstM, aheadM);
    }
    const sinceS = timeS - this.#roleSinceS;
    if (nearest && lastM <= 1 && (firstM > -1 || sinceS < 8) && sinceS < longestMoveS) {
      // The line weaves in the wind: with a fixed place, it would hold up those behind it.
      const besideM = nearest.snap.lateralM + swingM * Math.sign(lateralM - nearest.snap.lateralM);
      this.#aim(Math.max(nearest.snap.speedMs - slowerMs, 0.8 * nearest.snap.speedMs), clampToLane(besideM));
      return true;
    }
    this.#take("ride", timeS);
    if (nearest && nearest.nextM < nextM) this.lineLat = nearest.snap.lateralM;
    return false;
  }

  /** Passes somebody, until it is ahead or somebody slower is in the way. Returns false once that is over. */
  #goPast(own: Member, moment: PackMoment): boolean {
    const { snap, nextM } = own;
    const { timeS, self } = moment;
    const passed = this.#passOf;
    const aheadM = passed ? snap.distM - passed.distM : 0;
    const { blockM, blockV } = this.#command;
    const isHeldUp =
      passed &&
      Math.abs(snap.lateralM - passed.lateralM) >= besideLineM &&
      blockM - nextM < 1 &&
      blockV < passed.speedMs + 0.3;
    if (isHeldUp && passed === self && Math.abs(aheadM) < behindM) {
      this.#giveWay(this.#passLat, timeS);
      return this.#letBy(own, moment);
    }
    if (passed?.visible && !isHeldUp && aheadM < 3 && timeS - this.#roleSinceS < longestMoveS) {
      const { fromSelf } = this.#command;
      const paceMs = this.bot.surge ? Infinity : passed.speedMs + passesMs;
      if (fromSelf) this.#passLat = fromSelf.lateralM;
      this.#stayAside(paceMs, this.#passLat);
      return true;
    }
    this.#take("ride", timeS);
    this.lineLat = passed?.visible ? passed.lateralM : snap.lateralM;
    this.#fasterS = 0;
    return false;
  }

  #lead(own: Member, { timeS, stepS, others }: PackMoment): void {
    const { snap } = own;
    if (!hasFollower(own, others)) {
      this.#frontSinceS = -1;
      const home = homeLateral(this.bot.spec.lane);
      this.lineLat += clamp(home - this.lineLat, -0.05 * stepS, 0.05 * stepS);
      return this.#aim(Infinity, this.lineLat);
    }
    if (this.#frontSinceS < 0) {
      this.#frontSinceS = timeS;
      this.#leadsForS = (20 + 35 * clamp((this.strength - 0.85) / 0.3, 0, 1)) * (0.8 + 0.4 * this.random());
    }
    if (timeS - this.#frontSinceS <= this.#leadsForS || this.bot.surge) return this.#aim(Infinity, this.lineLat);
    const left = snap.lateralM - swingM;
    this.#swingLat = left >= innerLateralM ? left : Math.min(outerLateralM, snap.lateralM + swingM);
    this.#take("swing", timeS);
    this.#aim(snap.speedMs - slowerMs, this.#swingLat);
  }

  #follow({ snap, nextM }: Member, { snap: wheel, nextM: wheelM, bot, tactics }: Member, moment: PackMoment): void {
    const { self, stepS, crossWindMs } = moment;
    const gapM = wheelM - nextM;
    const isSelf = wheel === self;
    this.#frontSinceS = -1;
    this.#onSelfS = isSelf && gapM < 5 ? this.#onSelfS + stepS : 0;
    const paceMs = bot && tactics instanceof BotTactics ? Math.max(wheel.speedMs, tactics.ownMs) : wheel.speedMs;
    this.#fasterS = this.ownMs > paceMs + 1.4 ? this.#fasterS + stepS : 0;

    const wantsPast =
      this.bot.surge !== null || this.#fasterS > 3 || (isSelf && this.#onSelfS > 45 && this.bot.reserve > 0.5);
    const side = wantsPast && gapM < 10 ? freeSide(snap, wheel, moment.others) : undefined;
    if (side !== undefined) {
      this.#pass(wheel, side, moment.timeS);
      return this.#aim(this.bot.surge ? Infinity : wheel.speedMs + passesMs, side);
    }
    const acrossM = snap.lateralM - wheel.lateralM;
    // Somebody ahead who is still crossing the road is followed into their new line, not to where they are now.
    const comesIn = tactics && Math.abs(tactics.lineLat - wheel.lateralM) >= besideLineM;
    this.lineLat = comesIn ? tactics.lineLat : wheel.lateralM;
    // Steering in at once, it would ride into the other's side.
    const waitsBeside = gapM < behindM && Math.abs(acrossM) >= besideLineM && !comesIn;
    // Rides a little beside the wheel, where it is out of the side wind.
    const aimLat = waitsBeside
      ? clampToLane(wheel.lateralM + 1.2 * Math.sign(acrossM))
      : this.lineLat + clamp(0.1 * crossWindMs, -0.45, 0.45);
    if (gapM > wheelToM) return this.#aim(Infinity, aimLat);
    // Beside somebody slower there is time to ease off: hard on the brakes, it would stop those behind it.
    const slowestMs = Math.abs(acrossM) >= besideLineM ? snap.speedMs - slowerMs : 0;
    this.#aim(Math.max(0, slowestMs, wheel.speedMs + clamp((gapM - (isSelf ? 2.4 : 2)) * 0.5, -2, 1.5)), aimLat);
  }
}
