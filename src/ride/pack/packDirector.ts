import { clamp, finiteOr } from "../../core/numbers";
import { seededRandom } from "../../core/random";
import type { RiderSnapshot } from "../../world/records";
import type { BotRider } from "../riders/botRider";
import { draftBehind, type Draft } from "../riders/drafting";
import { BotTactics, type PackMoment } from "./botTactics";
import { emptySnapshot } from "../riders/selfRider";
import { PackContest, type PackEventType } from "./packContest";
import type { Member } from "./room";

export interface PackEvent {
  type: PackEventType;
  id: string;
  name: string;
}

/** Events that are told only now and then. They come from anybody, and would otherwise fill the screen. */
const throttled: readonly PackEventType[] = ["chase", "caught", "pull"];
const throttleS = 8;

interface Place {
  bot: BotRider;
  tactics: BotTactics;
  contest: PackContest;
  member: Member;
  /** Everybody else on the same road; filled again in every frame. */
  others: Member[];
  tell: (type: PackEventType) => void;
}

/** Lets the computer riders ride with the rider and each other, instead of each on its own. */
export class PackDirector {
  /** Events of the current frame, always in this one list. */
  readonly events: PackEvent[] = [];
  readonly #places: readonly Place[];
  #timeS = 0;
  #lastThrottledS = -1e9;
  /** The rider, the computer riders, then everybody online. */
  readonly #members: Member[];
  readonly #snaps: RiderSnapshot[] = [];
  readonly #crossWind: (distanceM: number) => number;
  readonly #draft: Draft = { factor: 0, saving: 0 };
  readonly #moment: PackMoment = { timeS: 0, stepS: 0, self: emptySnapshot(), others: [], crossWindMs: 0 };

  constructor(
    bots: readonly BotRider[],
    seed = 1,
    { crossWind = () => 0 }: { crossWind?: (distanceM: number) => number } = {},
  ) {
    this.#crossWind = crossWind;
    const random = seededRandom((seed ^ 30689) >>> 0);
    const meanWkg = bots.reduce((sum, { spec }) => sum + spec.wkg, 0) / bots.length || 1;
    this.#places = bots.map((bot) => {
      const tactics = new BotTactics(bot, bot.spec.wkg / meanWkg, random);
      return {
        bot,
        tactics,
        contest: new PackContest(bot, random),
        member: { snap: bot.snapshot, nextM: 0, bot, tactics },
        others: [],
        tell: (type) => this.#tell(type, bot),
      };
    });
    this.#members = [{ snap: emptySnapshot(), nextM: 0 }, ...this.#places.map(({ member }) => member)];
  }

  roleOf(id: string): BotTactics["role"] | undefined {
    return this.#places.find(({ bot }) => bot.id === id)?.tactics.role;
  }

  /** Decides what each computer rider does in this frame. Called before their own update. */
  update(
    stepS: number,
    timeS: number,
    self: RiderSnapshot,
    online: readonly RiderSnapshot[] = [],
  ): readonly PackEvent[] {
    const h = clamp(finiteOr(stepS, 0), 0, 0.5);
    this.#timeS = timeS;
    this.events.length = 0;
    this.#gather(self, online, h);
    const moment = this.#moment;
    moment.timeS = timeS;
    moment.stepS = h;
    moment.self = self;
    for (const place of this.#places) {
      const { bot, tactics, contest, member, tell } = place;
      bot.setDraft(draftBehind(bot.snapshot, this.#snaps, this.#draft));
      contest.update(moment, tell);
      tactics.refreshOwnSpeed(timeS);
      moment.others = this.#othersOf(place);
      moment.crossWindMs = this.#crossWind(bot.snapshot.distM);
      bot.command(tactics.plan(member, moment));
    }
    return this.events;
  }

  /**
   * Lists everybody and where they will be. Its lists are overwritten in place: emptied and filled again, they would
   * need new memory in every frame.
   */
  #gather(self: RiderSnapshot, online: readonly RiderSnapshot[], stepS: number): void {
    const members = this.#members;
    const snaps = this.#snaps;
    members[0].snap = self;
    const known = 1 + this.#places.length;
    for (let i = 0; i < online.length; i++) (members[known + i] ??= { snap: online[i], nextM: 0 }).snap = online[i];
    snaps.length = members.length = known + online.length;
    for (let i = 0; i < members.length; i++) {
      const { snap, bot } = members[i];
      snaps[i] = snap;
      members[i].nextM = snap.distM + (bot ? snap.speedMs * stepS : 0);
    }
  }

  #othersOf({ others, member: own }: Place): readonly Member[] {
    let count = 0;
    for (const member of this.#members) {
      if (member !== own && isPresent(member.snap) && member.snap.path === own.snap.path) others[count++] = member;
    }
    others.length = count;
    return others;
  }

  #tell(type: PackEventType, { id, name }: BotRider): void {
    if (throttled.includes(type)) {
      if (this.#timeS - this.#lastThrottledS < throttleS) return;
      this.#lastThrottledS = this.#timeS;
    }
    this.events.push({ type, id, name });
  }
}

/** Whether a rider takes up room on the road. Those who have finished still do. */
const isPresent = ({ visible, reverse, ghost }: RiderSnapshot) => visible && !reverse && !ghost;
