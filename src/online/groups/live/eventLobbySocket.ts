import { parseGroupMessage } from "../protocol/messages";
import { ServerClock } from "./serverClock";
import { pageLine, ServiceLine, type ConnectionState } from "./serviceLine";

export interface LobbyCounts { registered: number; present: number }

export const lobbyPollMs = 5000;
const mostAsked = 12;
/** Each poll is answered: a connection that has been silent for so long hangs. */
const hangsMs = 3 * lobbyPollMs;

/** Tells how many mean to come to the listed events and how many are there, and what time the service has. */
export class EventLobbySocket {
  readonly clock = new ServerClock();
  readonly counts = new Map<string, LobbyCounts>();
  onChange: () => void = () => {};
  readonly #line: ServiceLine;
  #poll: ReturnType<typeof setInterval> | undefined;

  constructor(address: string, private readonly listedIds: () => readonly string[], private readonly registrations: () => ReadonlyMap<string, string>, deps = pageLine) {
    this.#line = new ServiceLine(address, {
      onState: (state) => {
        // Also before it opens: some connections never do.
        if (state === "connecting") this.#poll = setInterval(() => this.#ask(), lobbyPollMs);
        this.onChange();
      },
      onOpen: () => {
        this.#line.isWelcome();
        const listed = this.listedIds();
        for (const [event, token] of this.registrations()) if (listed.includes(event)) this.register(event, token, true);
        this.#ask();
      },
      onText: (text) => this.#take(text),
      onDown: () => clearInterval(this.#poll),
    }, deps);
    this.#line.connect();
  }

  get state(): ConnectionState { return this.#line.state; }

  /** While offline, the next connection tells it. */
  register(event: string, token: string, on: boolean): void { this.#line.say({ t: "reg", e: event, k: token, on }); }

  close(): void { this.#line.close(); }

  #ask(): void {
    if (this.#line.silentMs > hangsMs) {
      this.#line.lose();
      return;
    }
    this.#line.say({ t: "tm", c: Date.now() });
    this.#line.say({ t: "q", e: this.listedIds().slice(0, mostAsked) });
  }

  #take(text: string): void {
    const message = parseGroupMessage(text);
    if (message?.t === "tm") {
      this.clock.add(message.c, message.s, Date.now());
      this.#line.goOnline();
    } else if (message?.t === "n") {
      for (const { event, registered, present } of message.counts) this.counts.set(event, { registered, present });
      this.onChange();
    }
  }
}
