import { parseGroupMessage } from "../protocol/messages";
import type { ServerClock } from "./serverClock";
import { pageLine, ServiceLine, type ConnectionState } from "./serviceLine";

export interface LobbyCounts {
  registered: number;
  present: number;
}

export const lobbyPollMs = 5000;
const mostAsked = 12;

/** Tells how many mean to come to the listed events and how many are there, and what time the service has. */
export class EventLobbySocket {
  readonly counts = new Map<string, LobbyCounts>();
  onChange: () => void = () => {};
  readonly #line: ServiceLine;
  /**
   * Events that the rider has withdrawn from, by token. Each new connection tells the service again, since the one at
   * the time may have hung.
   */
  readonly #withdrawn = new Map<string, string>();
  #poll: ReturnType<typeof setInterval> | undefined;

  constructor(
    address: string,
    private readonly listedIds: () => readonly string[],
    private readonly registrations: () => ReadonlyMap<string, string>,
    deps = pageLine,
  ) {
    this.#line = new ServiceLine(
      address,
      {
        onState: () => this.onChange(),
        onOpen: () => {
          this.#line.isWelcome();
          const listed = this.listedIds();
          for (const [token, event] of this.#withdrawn) this.#tell(event, token, false);
          for (const [event, token] of this.registrations()) if (listed.includes(event)) this.#tell(event, token, true);
          this.#ask();
          this.#poll = setInterval(() => this.#ask(), lobbyPollMs);
        },
        ping: () => this.#ping(),
        onText: (text) => this.#take(text),
        onDown: () => clearInterval(this.#poll),
      },
      deps,
    );
    this.#line.connect();
  }

  get state(): ConnectionState {
    return this.#line.state;
  }
  get clock(): ServerClock {
    return this.#line.clock;
  }

  /**
   * Registers for an event or withdraws; while offline, the next connection tells the service. Asks at once for the new
   * count, in which the rider wants to see themselves.
   */
  register(event: string, token: string, on: boolean): void {
    this.#tell(event, token, on);
    this.#ask();
  }

  close(): void {
    this.#line.close();
  }

  #tell(event: string, token: string, on: boolean): void {
    if (!on) this.#withdrawn.set(token, event);
    this.#line.say({ t: "reg", e: event, k: token, on });
  }

  #ping(): void {
    this.#line.say({ t: "tm", c: this.clock.steadyMs() });
  }

  #ask(): void {
    this.#ping();
    this.#line.say({ t: "q", e: this.listedIds().slice(0, mostAsked) });
  }

  #take(text: string): void {
    const message = parseGroupMessage(text);
    if (message?.t === "tm") {
      this.clock.add(message.c, message.s, this.clock.steadyMs());
      this.#line.goOnline();
    } else if (message?.t === "n") {
      for (const { event, registered, present } of message.counts) this.counts.set(event, { registered, present });
      this.onChange();
    }
  }
}
