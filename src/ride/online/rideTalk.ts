import { translate } from "../../i18n/translate";
import type { OnlineRiders } from "./onlineRiders";
import { GreetingRules, type SocialNote, type SocialPeer, type SocialResult } from "./greetingRules";

interface Parts {
  online: Pick<OnlineRiders, "greet" | "say" | "count">;
  /** In events, phrases reach everybody in the room. */
  isEvent: boolean;
  peers: () => readonly SocialPeer[];
  toast: (text: string) => void;
  onNote: (note: SocialNote) => void;
}

const peopleAmong = (to: readonly SocialPeer[]) => to.filter(({ bot }) => !bot).map(({ id }) => id);

/** What the rider and those near by say to each other. Times are seconds of the ride's clock. */
export class RideTalk {
  readonly #rules = new GreetingRules();

  constructor(private readonly parts: Parts) {}

  greet(nowS: number, kind: 0 | 1): void {
    const { online, peers, onNote } = this.parts;
    const result = this.#rules.greet(nowS, kind, peers());
    if ("fail" in result) return this.#refuse(result);
    const { to } = result;
    const people = peopleAmong(to);
    if (people.length > 0) online.greet(kind, people);
    onNote({ dir: "out", name: to.length === 1 ? to[0].name : "", count: to.length, peer: null, greet: kind });
  }

  say(nowS: number, phrase: number): void {
    const { online, isEvent, peers, toast, onNote } = this.parts;
    const result = this.#rules.say(nowS, phrase, peers(), isEvent);
    if ("fail" in result) {
      if (result.fail === "wait") this.#refuse(result);
      return;
    }
    const people = peopleAmong(result.to);
    if (isEvent) online.say(phrase);
    else if (people.length > 0) online.say(phrase, people);
    onNote({ dir: "out", name: "", count: result.to.length, peer: "self", say: phrase });
    if (isEvent && online.count === 0) toast(translate("Noch niemand sonst da"));
  }

  /** While riding: computer riders answer, and now and then greet by themselves. */
  update(nowS: number): void {
    if (!this.#rules.isDue(nowS)) return;
    for (const note of this.#rules.update(nowS, this.parts.peers())) this.parts.onNote(note);
  }

  #refuse({ fail }: Extract<SocialResult, { fail: string }>): void {
    this.parts.toast(translate(fail === "wait" ? "Gleich wieder" : "Niemand in der Nähe"));
  }
}
