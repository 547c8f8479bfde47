import { parseGroupMessage, type ClientMessage } from "../protocol/messages";
import type { ConnectionState } from "./groupRideSocket";
import { ServerClock } from "./serverClock";

export interface LobbyCounts { registered: number; present: number }

interface LobbyDeps { open: (address: string) => WebSocket; steadyMs: () => number }

const pageDeps: LobbyDeps = { open: (address) => new WebSocket(address), steadyMs: () => performance.now() };
export const lobbyPollMs = 5000;
const mostAsked = 12;
const firstRetryMs = 1000;
const longestRetryMs = 30_000;
/** Each poll is answered: a connection that has been silent for so long hangs, and may not tell for minutes. */
const silentMs = 3 * lobbyPollMs;

/** Tells how many mean to come to the listed events and how many are there, and what time the service has. */
export class EventLobbySocket {
  state: ConnectionState = "connecting";
  readonly clock = new ServerClock();
  readonly counts = new Map<string, LobbyCounts>();
  onChange: () => void = () => {};
  #socket: WebSocket | null = null;
  #retryMs = firstRetryMs;
  #retry: ReturnType<typeof setTimeout> | undefined;
  #poll: ReturnType<typeof setInterval> | undefined;
  #heardMs = 0;
  #closed = false;

  constructor(
    private readonly address: string, private readonly listedIds: () => readonly string[],
    private readonly registrations: () => ReadonlyMap<string, string>, private readonly deps: LobbyDeps = pageDeps,
  ) {
    this.#connect();
  }

  /** While offline, the next connection tells it. */
  register(event: string, token: string, on: boolean): void { this.#say({ t: "reg", e: event, k: token, on }); }

  close(): void {
    if (this.#closed) return;
    this.#closed = true;
    clearTimeout(this.#retry);
    this.#drop();
    this.#setState("offline");
  }

  #say(message: ClientMessage): void {
    if (this.#socket?.readyState === WebSocket.OPEN) this.#socket.send(JSON.stringify(message));
  }

  #setState(state: ConnectionState): void {
    if (state === this.state) return;
    this.state = state;
    this.onChange();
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
    this.#heardMs = this.deps.steadyMs();
    // Also before it opens: some connections never do.
    this.#poll = setInterval(() => this.#ask(), lobbyPollMs);
    socket.addEventListener("open", () => {
      if (socket !== this.#socket) return;
      this.#retryMs = firstRetryMs;
      const listed = this.listedIds();
      for (const [event, token] of this.registrations()) if (listed.includes(event)) this.register(event, token, true);
      this.#ask();
    });
    socket.addEventListener("message", ({ data }: MessageEvent<unknown>) => {
      if (socket === this.#socket && typeof data === "string") this.#take(data);
    });
    socket.addEventListener("close", () => { if (socket === this.#socket) this.#lost(); });
  }

  #ask(): void {
    if (this.deps.steadyMs() - this.#heardMs > silentMs) {
      this.#lost();
      return;
    }
    this.#say({ t: "tm", c: Date.now() });
    this.#say({ t: "q", e: this.listedIds().slice(0, mostAsked) });
  }

  #take(text: string): void {
    const message = parseGroupMessage(text);
    if (!message) return;
    this.#heardMs = this.deps.steadyMs();
    if (message.t === "tm") {
      this.clock.add(message.c, message.s, Date.now());
      this.#setState("online");
    } else if (message.t === "n") {
      for (const { event, registered, present } of message.counts) this.counts.set(event, { registered, present });
      this.onChange();
    }
  }

  #lost(): void {
    this.#drop();
    this.#retryLater();
  }

  #retryLater(): void {
    this.#setState("offline");
    this.#retry = setTimeout(() => this.#connect(), this.#retryMs);
    this.#retryMs = Math.min(longestRetryMs, 2 * this.#retryMs);
  }

  #drop(): void {
    clearInterval(this.#poll);
    const socket = this.#socket;
    this.#socket = null;
    socket?.close();
  }
}
