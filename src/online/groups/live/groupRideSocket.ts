import type { GroupResultRow } from "../../../core/groupResults";
import { roundTo } from "../../../core/numbers";
import { mostAddressees, parseGroupMessage, protocolVersion, type ClientMessage, type GroupRow, type PeerRow, type ServiceMessage } from "../protocol/messages";
import { ServerClock } from "./serverClock";

export type ConnectionState = "connecting" | "online" | "offline";

export interface GroupSocketHandlers {
  onState?: (state: ConnectionState) => void;
  onJoin?: (id: string, name: string, bikeType: string | undefined) => void;
  onLeave?: (id: string) => void;
  /** Each row with the time that it was under way. */
  onRows?: (rows: readonly PeerRow[], delaysMs: readonly number[]) => void;
  onResults?: (rows: readonly GroupResultRow[]) => void;
  /** The ride doesn't exist any more. */
  onRefused?: () => void;
  onGreet?: (id: string, kind: 0 | 1) => void;
  onSay?: (id: string, phrase: number) => void;
}

interface SocketDeps {
  open: (address: string) => WebSocket;
  /** The clock on the wall, and one that nobody corrects. */
  wallMs: () => number;
  steadyMs: () => number;
}

const pageDeps: SocketDeps = { open: (address) => new WebSocket(address), wallMs: Date.now, steadyMs: () => performance.now() };

const pingDelaysMs = [250, 600, 1000];
const laterPingsMs = 30_000;
const firstRetryMs = 1000;
const longestRetryMs = 30_000;
const mostWaitingBytes = 4096;
const usualRttMs = 120;
const usualAgeMs = 125;
/** A connection can hang without closing: after so long in silence it is asked, and after so long without an answer given up. */
const silentMs = 10_000;
const unansweredMs = 5000;
const watchEveryMs = 1000;
const clockJumpMs = 50;

/** The live connection to everybody who rides in the same room. It comes back by itself. */
export class GroupRideSocket {
  readonly names = new Map<string, string>();
  readonly clock: ServerClock;
  /** All that this rider ever had: a result of an earlier connection is still theirs. */
  readonly ownIds = new Set<string>();
  selfId: string | undefined;
  social = false;
  #state: ConnectionState = "offline";
  #socket: WebSocket | null = null;
  #retryMs = firstRetryMs;
  #retry: ReturnType<typeof setTimeout> | undefined;
  #ping: ReturnType<typeof setTimeout> | undefined;
  #watch: ReturnType<typeof setInterval> | undefined;
  #pings = 0;
  #heardMs = 0;
  #askedMs: number | null = null;
  #apartMs = 0;
  #finish: Extract<ClientMessage, { t: "fin" }> | null = null;
  #closed = false;

  constructor(
    private readonly address: string, private readonly room: string, private readonly name: string,
    private readonly handlers: GroupSocketHandlers, private readonly bikeType?: string, private readonly deps: SocketDeps = pageDeps,
  ) {
    this.clock = new ServerClock(deps.wallMs);
    this.#connect();
  }

  get state(): ConnectionState { return this.#state; }

  /** Left out while offline or while the line is jammed: the next one is newer anyway. */
  send(row: GroupRow): void {
    if (this.#isOpen && this.#socket!.bufferedAmount <= mostWaitingBytes) this.#say({ t: "s", ...row });
  }

  /** Kept until the service has it, whatever happens to the connection. */
  finish(timeS: number, token: string, late: boolean): void {
    this.#finish = { t: "fin", s: roundTo(timeS, 0.001), k: token, late };
    if (this.#isOpen) this.#say(this.#finish);
  }

  greet(kind: 0 | 1, ids: readonly string[]): boolean {
    const to = this.#present(ids);
    return this.#canTalk && to.length > 0 && this.#say({ t: "g", k: kind, to });
  }

  /** To everybody unless somebody is named. */
  say(phrase: number, ids?: readonly string[]): boolean {
    if (!this.#canTalk) return false;
    if (!ids) return this.#say({ t: "m", m: phrase });
    const to = this.#present(ids);
    return to.length > 0 && this.#say({ t: "m", m: phrase, to });
  }

  close(): void {
    if (this.#closed) return;
    this.#closed = true;
    clearTimeout(this.#retry);
    this.#drop();
    this.#setState("offline");
  }

  get #isOpen(): boolean { return this.#state === "online" && this.#socket?.readyState === WebSocket.OPEN; }
  get #canTalk(): boolean { return this.social && this.#isOpen; }

  #present(ids: readonly string[]): string[] { return ids.filter((id) => this.names.has(id)).slice(0, mostAddressees); }

  #say(message: ClientMessage): true {
    this.#socket!.send(JSON.stringify(message));
    return true;
  }

  #setState(state: ConnectionState): void {
    if (state === this.#state) return;
    this.#state = state;
    this.handlers.onState?.(state);
  }

  #connect(): void {
    if (this.#closed) return;
    this.#setState("connecting");
    let socket: WebSocket;
    try {
      socket = this.deps.open(this.address);
    } catch {
      this.#retryLater();
      return;
    }
    this.#socket = socket;
    let greetedMs = 0;
    this.#heardMs = this.deps.steadyMs();
    this.#askedMs = null;
    this.#watch = setInterval(() => this.#watchLine(), watchEveryMs);
    socket.addEventListener("open", () => {
      if (socket !== this.#socket) return;
      greetedMs = this.deps.wallMs();
      this.#say({ t: "hi", v: protocolVersion, room: this.room, name: this.name, b: this.bikeType, f: 1 });
    });
    socket.addEventListener("message", ({ data }: MessageEvent<unknown>) => {
      if (socket !== this.#socket || typeof data !== "string") return;
      this.#heardMs = this.deps.steadyMs();
      this.#askedMs = null;
      const message = parseGroupMessage(data);
      if (message) this.#take(message, greetedMs);
    });
    socket.addEventListener("close", () => { if (socket === this.#socket) this.#lost(); });
  }

  #take(message: ServiceMessage, greetedMs: number): void {
    const { handlers, names } = this;
    switch (message.t) {
      case "hi": return this.#welcome(message, greetedMs);
      case "tm": return this.clock.add(message.c, message.s, this.deps.wallMs());
      case "in":
        if (message.id === this.selfId || names.has(message.id)) return;
        names.set(message.id, message.name);
        return handlers.onJoin?.(message.id, message.name, message.b);
      case "out": return names.delete(message.id) ? handlers.onLeave?.(message.id) : undefined;
      case "r": return this.#takeRows(message);
      case "res": return handlers.onResults?.(message.rows);
      case "g": return names.has(message.id) ? handlers.onGreet?.(message.id, message.k) : undefined;
      case "m": return names.has(message.id) ? handlers.onSay?.(message.id, message.m) : undefined;
      case "full": return this.#lost();
      case "end":
        this.close();
        return handlers.onRefused?.();
      default: return undefined;
    }
  }

  #welcome({ id, now, f = 0 }: Extract<ServiceMessage, { t: "hi" }>, greetedMs: number): void {
    this.selfId = id;
    this.ownIds.add(id);
    this.#retryMs = firstRetryMs;
    this.social = f >= 1;
    if (now !== undefined) {
      this.clock.add(greetedMs, now, this.deps.wallMs());
      this.#apartMs = this.deps.wallMs() - this.deps.steadyMs();
      this.#pings = 0;
      this.#planPing();
      if (this.#finish) this.#say(this.#finish);
    }
    this.#setState("online");
  }

  #takeRows({ rows, ages }: Extract<ServiceMessage, { t: "r" }>): void {
    const rttMs = this.clock.rttMs ?? usualRttMs;
    const known = rows.flatMap((row, i) => this.names.has(row.id) ? [{ row, delayMs: rttMs + (ages?.[i] ?? usualAgeMs) }] : []);
    if (known.length > 0) this.handlers.onRows?.(known.map(({ row }) => row), known.map(({ delayMs }) => delayMs));
  }

  #planPing(): void {
    clearTimeout(this.#ping);
    this.#ping = setTimeout(() => {
      this.#pings++;
      if (this.#socket?.readyState === WebSocket.OPEN) this.#say({ t: "tm", c: this.deps.wallMs() });
      this.#planPing();
    }, pingDelaysMs[this.#pings] ?? laterPingsMs);
  }

  #watchLine(): void {
    const now = this.deps.steadyMs();
    const apartMs = this.deps.wallMs() - now;
    if (this.#state === "online" && Math.abs(apartMs - this.#apartMs) > clockJumpMs) {
      // The system has corrected its clock: all that was measured by it is wrong now.
      this.#apartMs = apartMs;
      this.clock.forget();
      this.#pings = 0;
      this.#planPing();
    }
    if (this.#askedMs !== null) {
      if (now - this.#askedMs > unansweredMs) this.#lost();
    } else if (now - this.#heardMs > silentMs) {
      this.#askedMs = now;
      if (this.#socket?.readyState === WebSocket.OPEN) this.#say({ t: "tm", c: this.deps.wallMs() });
    }
  }

  #lost(): void {
    this.#drop();
    if (!this.#closed) this.#retryLater();
  }

  #retryLater(): void {
    this.#setState("offline");
    this.#retry = setTimeout(() => this.#connect(), this.#retryMs);
    this.#retryMs = Math.min(longestRetryMs, 2 * this.#retryMs);
  }

  /** A hanging connection may not tell of its end for minutes: nobody waits for that. */
  #drop(): void {
    clearTimeout(this.#ping);
    clearInterval(this.#watch);
    const socket = this.#socket;
    this.#socket = null;
    this.selfId = undefined;
    this.social = false;
    socket?.close();
    for (const id of this.names.keys()) {
      this.names.delete(id);
      this.handlers.onLeave?.(id);
    }
  }
}
