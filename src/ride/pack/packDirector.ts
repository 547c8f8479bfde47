import { clamp, finiteOr } from "../../core/numbers";
import { seededRandom } from "../../core/random";
import type { RiderSnapshot } from "../../world/records";
import type { BotRider } from "../riders/botRider";
import { draftFactor, draftSaving, easeDraft } from "../riders/drafting";
import { BotTactics } from "./botTactics";
import { PackContest, type PackEventType } from "./packContest";
import type { Member } from "./room";

export interface PackEvent { type: PackEventType; id: string; name: string }

/** These come from anybody, and would fill the screen. */
const throttled: readonly PackEventType[] = ["chase", "caught", "pull"];
const throttleS = 8;

interface Place {
  bot: BotRider;
  tactics: BotTactics;
  contest: PackContest;
  member: Member;
  /** On the same road; filled again in every frame. */
  others: Member[];
  tell: (type: PackEventType) => void;
}

/** Lets the computer riders ride with the rider and each other, instead of each on its own. */
export class PackDirector {
  /** How well the rider sits in a wheel. */
  selfDraft = 0;
  selfDraftRaw = 0;
  /** The same list in every frame. */
  readonly events: PackEvent[] = [];
  readonly #places: readonly Place[];
  #timeS = 0;
  #lastThrottledS = -1e9;
  /** The rider, the computer riders, then everybody online. */
  readonly #all: RiderSnapshot[] = [];
  readonly #guests: Member[] = [];

  constructor(bots: readonly BotRider[], seed = 1, private readonly wind: { crossWind?: (distanceM: number) => number } = {}) {
    const random = seededRandom((seed ^ 30689) >>> 0);
    const meanWkg = bots.reduce((sum, { spec }) => sum + spec.wkg, 0) / bots.length || 1;
    this.#places = bots.map((bot) => {
      const tactics = new BotTactics(bot, bot.spec.wkg / meanWkg, random);
      return {
        bot, tactics, contest: new PackContest(bot, random), member: { snap: bot.snapshot, nextM: 0, bot, tactics }, others: [],
        tell: (type) => this.#tell(type, bot),
      };
    });
  }

  roleOf(id: string): BotTactics["role"] | undefined {
    return this.#places.find(({ bot }) => bot.id === id)?.tactics.role;
  }

  /** Before the computer riders' own update. */
  update(stepS: number, timeS: number, self: RiderSnapshot, online: readonly RiderSnapshot[] = []): readonly PackEvent[] {
    const h = clamp(finiteOr(stepS, 0), 0, 0.5);
    this.#timeS = timeS;
    this.events.length = 0;
    const all = this.#gather(self, online);
    this.selfDraftRaw = draftFactor(self, all);
    this.selfDraft = easeDraft(this.selfDraft, this.selfDraftRaw, h);
    for (const { member, bot } of this.#places) member.nextM = bot.snapshot.distM + bot.snapshot.speedMs * h;

    for (const place of this.#places) {
      const { bot, tactics, contest, member, tell } = place;
      const { snapshot } = bot;
      bot.setDraft(draftFactor(snapshot, all), draftSaving(snapshot, all));
      contest.update(self, h, timeS, tell);
      tactics.refreshOwnSpeed(timeS);
      bot.command(tactics.plan(member, {
        timeS, stepS: h, self,
        others: this.#othersOf(place),
        crossWindMs: this.wind.crossWind?.(snapshot.distM) ?? 0,
      }));
    }
    return this.events;
  }

  #gather(self: RiderSnapshot, online: readonly RiderSnapshot[]): readonly RiderSnapshot[] {
    const all = this.#all;
    const guests = this.#guests;
    all.length = 0;
    all.push(self);
    for (const { bot } of this.#places) all.push(bot.snapshot);
    for (const rider of online) all.push(rider);
    guests.length = online.length + 1;
    for (let i = 0; i < guests.length; i++) {
      const snap = i === 0 ? self : online[i - 1];
      const guest = guests[i] ??= { snap, nextM: 0 };
      guest.snap = snap;
      guest.nextM = snap.distM;
    }
    return all;
  }

  #othersOf({ others, member: own }: Place): readonly Member[] {
    others.length = 0;
    addOther(others, own, this.#guests[0]);
    for (const { member } of this.#places) addOther(others, own, member);
    for (let i = 1; i < this.#guests.length; i++) addOther(others, own, this.#guests[i]);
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

/** Who has finished still stands in the way. */
const isPresent = ({ visible, reverse, ghost }: RiderSnapshot) => visible && !reverse && !ghost;

function addOther(others: Member[], own: Member, member: Member): void {
  if (member !== own && isPresent(member.snap) && member.snap.path === own.snap.path) others.push(member);
}
