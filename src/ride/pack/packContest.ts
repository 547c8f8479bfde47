import type { BotRider } from "../riders/botRider";
import { draftFactor } from "../riders/drafting";
import type { PackMoment } from "./botTactics";
import { PassWatch, quietStartS } from "./passWatch";

type Moment = Pick<PackMoment, "self" | "stepS" | "timeS">;
export type PackEventType = "overtake" | "overtaken" | "pull" | "chase" | "caught" | "attack" | "sprint";

/** What goes on between the rider and one computer rider: passing, pulling, chasing. */
export class PackContest {
  readonly #passing = new PassWatch();
  /** How long the rider has sat on its wheel. */
  #behindS = 0;
  #pullUntilS = -1;
  #pullCoolS = 0;
  #chase = { startS: -1, untilS: -1, coolS: 0 };

  readonly #alone;

  constructor(
    private readonly bot: BotRider,
    private readonly random: () => number,
  ) {
    this.#alone = [bot.snapshot];
  }

  /** Sets how hard it works, and tells what is worth a message. */
  update(moment: Moment, tell: (type: PackEventType) => void): void {
    const { self, timeS } = moment;
    const racing = !this.bot.snapshot.finished && !self.finished;
    this.#watchPassing(moment, racing, tell);
    this.#watchPulling(moment, racing, tell);
    this.#watchChase(moment, racing, tell);

    const aheadM = this.bot.snapshot.distM - self.distM;
    const toGap = racing && !this.bot.surge ? effortForGap(aheadM / Math.max(3, self.speedMs)) : 1;
    const boost = Math.max(timeS < this.#pullUntilS ? 1.1 : 1, timeS < this.#chase.untilS ? 1.15 : 1);
    this.bot.setEffort(boost > 1 ? Math.max(boost, toGap) : toGap);

    const surge = this.bot.takeSurge();
    if (surge && racing && timeS >= quietStartS && Math.abs(aheadM) < 120) tell(surge);
  }

  #watchPassing({ self, timeS }: Moment, racing: boolean, tell: (type: PackEventType) => void): void {
    const pass = this.#passing.update(this.bot.snapshot.distM - self.distM, timeS, racing);
    if (pass) tell(pass);
  }

  /** Now and then lets the computer rider set a higher pace, for somebody who stays on its wheel. */
  #watchPulling({ self, stepS, timeS }: Moment, racing: boolean, tell: (type: PackEventType) => void): void {
    const isOnWheel = racing && draftFactor(self, this.#alone) > 0.5;
    this.#behindS = isOnWheel ? this.#behindS + stepS : Math.max(0, this.#behindS - stepS / 2);
    if (this.#behindS < 6 || timeS < this.#pullCoolS || timeS < this.#pullUntilS) return;
    this.#behindS = 0;
    if (this.random() >= 0.6) {
      this.#pullCoolS = timeS + 15;
      return;
    }
    this.#pullUntilS = timeS + 15 + 10 * this.random();
    this.#pullCoolS = this.#pullUntilS + 40;
    tell("pull");
  }

  #watchChase({ self, timeS }: Moment, racing: boolean, tell: (type: PackEventType) => void): void {
    const aheadM = this.bot.snapshot.distM - self.distM;
    const chase = this.#chase;
    if (timeS < chase.untilS) {
      if (aheadM > -3) {
        this.#chase = { ...chase, untilS: timeS, coolS: timeS + 30 };
        tell("caught");
        return;
      }
      if (this.bot.snapshot.speedMs > self.speedMs + 0.2)
        chase.untilS = Math.min(chase.startS + 120, Math.max(chase.untilS, timeS + 10));
      chase.coolS = chase.untilS + 60;
      return;
    }
    if (!racing || timeS < quietStartS || timeS < chase.coolS || aheadM <= -150 || aheadM >= -20 || self.speedMs <= 3)
      return;
    this.#chase = { startS: timeS, untilS: timeS + 30, coolS: timeS + 90 };
    tell("chase");
  }
}

/** Keeps the group together: who is ahead takes it easier, who is behind works harder. */
export function effortForGap(gapS: number): number {
  if (Number.isNaN(gapS) || Math.abs(gapS) >= 30) return 1;
  return 1 - Math.sign(gapS) * 0.1 * Math.min(1, Math.max(0, Math.abs(gapS) - 0.5) / 4.5);
}
