import type { GroupResultRow } from "../../../core/groupResults";
import { roundTo } from "../../../core/numbers";
import {
  mostAddressees,
  parseGroupMessage,
  protocolVersion,
  type ClientMessage,
  type GroupRow,
  type PeerRow,
  type ServiceMessage,
} from "../protocol/messages";
import type { ServerClock } from "./serverClock";
import { pageLine, ServiceLine, type ConnectionState } from "./serviceLine";

export interface GroupSocketHandlers {
  onState?: (state: ConnectionState) => void;
  onJoin?: (id: string, name: string, bikeType: string | undefined) => void;
  onLeave?: (id: string) => void;
  /** Each row comes with the milliseconds that it was under way. */
  onRows?: (rows: readonly PeerRow[], delaysMs: readonly number[]) => void;
  onResults?: (rows: readonly GroupResultRow[]) => void;
  /** The ride doesn't exist any more. */
  onRefused?: () => void;
  onGreet?: (id: string, kind: 0 | 1) => void;
  onSay?: (id: string, phrase: number) => void;
}

const pingDelaysMs = [250, 600, 1000];
const laterPingsMs = 30_000;
/**
 * Round trip above which the next ping follows soon: a page that stood still reads its answers late, which says nothing
 * about the line.
 */
const slowPingMs = 1000;
const askAgainMs = 2000;
/**
 * Longest round trip that is added to the age of positions, so that others stay in sight however late this page reads
 * its answers.
 */
const longestWayMs = 2000;
const mostWaitingBytes = 4096;
const usualRttMs = 120;
const usualAgeMs = 125;
/**
 * Longest time that the connection of a rider who has left is kept to report a finish that the service hasn't listed.
 */
const longestTellingMs = 5 * 60_000;

/** The live connection to everybody who rides in the same room. It comes back by itself. */
export class GroupRideSocket {
  readonly names = new Map<string, string>();
  /** Ids of all connections that this rider has had here: a result of an earlier one is still theirs. */
  readonly ownIds = new Set<string>();
  social = false;
  readonly #line: ServiceLine;
  #ping: ReturnType<typeof setTimeout> | undefined;
  #pings = 0;
  #greetedMs = 0;
  /** The rider's finish, until the service has listed it. */
  #finish: Extract<ClientMessage, { t: "fin" }> | null = null;
  #telling: ReturnType<typeof setTimeout> | undefined;

  constructor(
    address: string,
    room: string,
    name: string,
    private handlers: GroupSocketHandlers,
    bikeType?: string,
    deps = pageLine,
  ) {
    this.#line = new ServiceLine(
      address,
      {
        onState: (state) => this.handlers.onState?.(state),
        onOpen: () => {
          this.#greetedMs = deps.steadyMs();
          this.#line.say({ t: "hi", v: protocolVersion, room, name, b: bikeType, f: 1 });
        },
        onText: (text) => {
          const message = parseGroupMessage(text);
          if (message) this.#take(message);
        },
        ping: () => {
          this.#pings = 0;
          this.#sendPing();
        },
        onDown: () => this.#forget(),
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
   * Sends the rider's live values. They are left out while offline or while the line is jammed: the next ones are newer
   * anyway.
   */
  send(row: GroupRow): void {
    if (this.#isOnline && this.#line.waitingBytes <= mostWaitingBytes) this.#line.say({ t: "s", ...row });
  }

  /** Reports the rider's finish, again on each new connection until the service has listed it. */
  finish(timeS: number, token: string, late: boolean): void {
    this.#finish = { t: "fin", s: roundTo(timeS, 0.001), k: token, late };
    if (this.#isOnline) this.#line.say(this.#finish);
  }

  greet(kind: 0 | 1, ids: readonly string[]): boolean {
    const to = this.#present(ids);
    return this.#canTalk && to.length > 0 && this.#say({ t: "g", k: kind, to });
  }

  /**
   * Sends a phrase to these riders, or to everybody. False when it wasn't sent: offline, where the service takes no
   * phrases, or when none of these riders is there.
   */
  say(phrase: number, ids?: readonly string[]): boolean {
    if (!this.#canTalk) return false;
    if (!ids) return this.#say({ t: "m", m: phrase });
    const to = this.#present(ids);
    return to.length > 0 && this.#say({ t: "m", m: phrase, to });
  }

  /**
   * Leaves the room. While the service hasn't listed the rider's finish, the connection stays, for 5 minutes at most,
   * and only reports it.
   */
  close(): void {
    if (this.#finish) {
      this.handlers = {};
      this.#telling ??= setTimeout(() => this.#end(), longestTellingMs);
    } else {
      this.#end();
    }
  }

  get #isOnline(): boolean {
    return this.state === "online" && this.#line.isOpen;
  }
  get #canTalk(): boolean {
    return this.social && this.#isOnline;
  }

  #present(ids: readonly string[]): string[] {
    return ids.filter((id) => this.names.has(id)).slice(0, mostAddressees);
  }

  #say(message: ClientMessage): true {
    this.#line.say(message);
    return true;
  }

  #take(message: ServiceMessage): void {
    const { handlers, names } = this;
    switch (message.t) {
      case "hi":
        return this.#welcome(message);
      case "tm":
        return this.clock.add(message.c, message.s, this.clock.steadyMs());
      case "in":
        // The service takes some seconds to notice a lost connection. Until then it still lists its rider, who may be
        // this one.
        if (this.ownIds.has(message.id) || names.has(message.id)) return;
        names.set(message.id, message.name);
        return handlers.onJoin?.(message.id, message.name, message.b);
      case "out":
        return names.delete(message.id) ? handlers.onLeave?.(message.id) : undefined;
      case "r":
        return this.#takeRows(message);
      case "res":
        if (message.rows.some(([id]) => this.ownIds.has(id))) this.#finish = null;
        if (this.#telling !== undefined && !this.#finish) this.#end();
        return handlers.onResults?.(message.rows);
      case "g":
        return names.has(message.id) ? handlers.onGreet?.(message.id, message.k) : undefined;
      case "m":
        return names.has(message.id) ? handlers.onSay?.(message.id, message.m) : undefined;
      case "full":
        return this.#line.lose();
      case "end":
        this.#end();
        return handlers.onRefused?.();
      // Counts of riders, which only lists of events ask for.
      case "n":
        return undefined;
      default:
        return message satisfies never;
    }
  }

  #welcome({ id, now, f = 0 }: Extract<ServiceMessage, { t: "hi" }>): void {
    this.ownIds.add(id);
    this.#line.isWelcome();
    this.social = f >= 1;
    if (now !== undefined) {
      this.clock.add(this.#greetedMs, now, this.clock.steadyMs());
      this.#pings = 0;
      this.#planPing();
      if (this.#finish) this.#line.say(this.#finish);
    }
    this.#line.goOnline();
  }

  #takeRows({ rows, ages }: Extract<ServiceMessage, { t: "r" }>): void {
    const rttMs = Math.min(this.clock.rttMs ?? usualRttMs, longestWayMs);
    const known = rows.flatMap((row, i) =>
      this.names.has(row.id) ? [{ row, delayMs: rttMs + (ages?.[i] ?? usualAgeMs) }] : [],
    );
    if (known.length > 0)
      this.handlers.onRows?.(
        known.map(({ row }) => row),
        known.map(({ delayMs }) => delayMs),
      );
  }

  #end(): void {
    clearTimeout(this.#telling);
    this.#line.close();
  }

  #sendPing(): void {
    this.#line.say({ t: "tm", c: this.clock.steadyMs() });
    this.#planPing();
  }

  #planPing(): void {
    clearTimeout(this.#ping);
    this.#ping = setTimeout(
      () => {
        this.#pings++;
        this.#sendPing();
      },
      pingDelaysMs[this.#pings] ?? ((this.clock.rttMs ?? Infinity) > slowPingMs ? askAgainMs : laterPingsMs),
    );
  }

  #forget(): void {
    clearTimeout(this.#ping);
    this.social = false;
    for (const id of this.names.keys()) {
      this.names.delete(id);
      this.handlers.onLeave?.(id);
    }
  }
}
