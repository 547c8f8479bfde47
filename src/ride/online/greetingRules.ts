/** Somebody near by, `gapM` ahead. */
export interface SocialPeer {
  id: string;
  name: string;
  gapM: number;
  bot: boolean;
}

interface Said {
  greet?: 0 | 1;
  say?: number;
}

/** What the rider's display shows of a greeting or phrase. */
export interface SocialNote extends Said {
  dir: "in" | "out";
  name: string;
  /** How many riders it reached. */
  count: number;
  /** Rider above whose head the text appears, null for nobody. */
  peer: string | null;
}

export type SocialResult = { to: readonly SocialPeer[] } | { fail: "wait" | "nobody" };

const [greetGapS, sayGapS, anyGapS] = [5, 4, 1.5];
const [greetM, sayM, answerM, botGreetM] = [60, 400, 120, 30];
const mostReached = 8;

/** Phrases that a rider can choose, in the order of their keys 1 to 8. */
export const phrasePicks: readonly number[] = [0, 6, 5, 4, 7, 8, 9, 10];
/** What computer riders answer to each phrase: another phrase, or a thumbs-up. */
const botReplies: Readonly<Record<number, Said | undefined>> = {
  0: { say: 0 },
  6: { greet: 0 },
  5: { greet: 0 },
  4: { greet: 0 },
  7: { say: 6 },
  8: { say: 9 },
  9: { say: 10 },
  10: { say: 10 },
};

export const nearestPeers = (peers: readonly SocialPeer[], reachM: number): SocialPeer[] =>
  peers
    .filter(({ gapM }) => Math.abs(gapM) <= reachM)
    .toSorted((a, b) => Math.abs(a.gapM) - Math.abs(b.gapM))
    .slice(0, mostReached);

/**
 * Who hears a greeting, how soon the next one may follow, and what computer riders make of it. Times are seconds of the
 * ride's clock.
 */
export class GreetingRules {
  readonly #random: () => number;
  #lastGreetS = -Infinity;
  #lastSayS = -Infinity;
  #pending: (Said & { atS: number; peer: string; name: string })[] = [];
  #nextBotGreetS: number;

  constructor(random: () => number = Math.random, startS = 0) {
    this.#random = random;
    this.#nextBotGreetS = startS + 40 + 50 * random();
  }

  greetWait(nowS: number): number {
    return this.#wait(nowS, this.#lastGreetS, greetGapS);
  }
  sayWait(nowS: number): number {
    return this.#wait(nowS, this.#lastSayS, sayGapS);
  }

  greet(nowS: number, kind: number, peers: readonly SocialPeer[]): SocialResult {
    if (kind !== 0 && kind !== 1) return { fail: "nobody" };
    if (this.greetWait(nowS) > 0) return { fail: "wait" };
    const to = nearestPeers(peers, greetM);
    if (to.length === 0) return { fail: "nobody" };
    this.#lastGreetS = nowS;
    let answers = 0;
    for (const { id, name, bot } of to) {
      if (!bot || answers >= 2 || this.#random() >= 0.6) continue;
      answers++;
      this.#pending.push({
        atS: nowS + 1.2 + 2 * this.#random(),
        peer: id,
        name,
        greet: this.#random() < 0.75 ? 0 : 1,
      });
    }
    return { to };
  }

  /** Says a phrase. The result lists nobody for a phrase that goes to everybody in the room. */
  say(nowS: number, phrase: number, peers: readonly SocialPeer[], broadcast: boolean): SocialResult {
    if (!phrasePicks.includes(phrase)) return { fail: "nobody" };
    if (this.sayWait(nowS) > 0) return { fail: "wait" };
    this.#lastSayS = nowS;
    const to = nearestPeers(peers, sayM);
    const bot = to.find((peer) => peer.bot && Math.abs(peer.gapM) <= answerM);
    const reply = botReplies[phrase];
    if (bot && reply && this.#random() < 0.5)
      this.#pending.push({ atS: nowS + 1.5 + 2 * this.#random(), peer: bot.id, name: bot.name, ...reply });
    return { to: broadcast ? [] : to };
  }

  /** Whether anybody may have something to say. */
  isDue(nowS: number): boolean {
    return nowS >= this.#nextBotGreetS || this.#pending.some(({ atS }) => atS <= nowS);
  }

  /** What others say to the rider just now. */
  update(nowS: number, peers: readonly SocialPeer[]): SocialNote[] {
    const due = this.#pending.filter(({ atS }) => atS <= nowS);
    if (due.length > 0) this.#pending = this.#pending.filter(({ atS }) => atS > nowS);
    const notes = due.map(({ peer, name, greet, say }): SocialNote => ({
      dir: "in",
      name,
      count: 1,
      peer,
      greet,
      say,
    }));
    if (nowS < this.#nextBotGreetS) return notes;
    const near = peers.filter(({ bot, gapM }) => bot && Math.abs(gapM) <= botGreetM);
    if (near.length === 0) {
      this.#nextBotGreetS = nowS + 10;
      return notes;
    }
    const { id, name } = near[Math.floor(this.#random() * near.length) % near.length];
    this.#nextBotGreetS = nowS + 120 + 120 * this.#random();
    return [...notes, { dir: "in", name, count: 1, peer: id, greet: this.#random() < 0.8 ? 0 : 1 }];
  }

  clear(): void {
    this.#pending = [];
  }

  #wait(nowS: number, lastS: number, gapS: number): number {
    return Math.max(0, lastS + gapS - nowS, Math.max(this.#lastGreetS, this.#lastSayS) + anyGapS - nowS);
  }
}
