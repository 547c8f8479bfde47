import type { ClientMessage } from "../protocol/messages";
import { ServerClock } from "./serverClock";

export type ConnectionState = "connecting" | "online" | "offline";

export interface LineDeps {
  open: (address: string) => WebSocket;
  /** The clock that the system may correct. */
  wallMs: () => number;
  steadyMs: () => number;
}

export const pageLine: LineDeps = {
  open: (address) => new WebSocket(address),
  wallMs: Date.now,
  steadyMs: () => performance.now(),
};

interface Owner {
  onState: (state: ConnectionState) => void;
  onOpen: () => void;
  onText: (text: string) => void;
  /** Called when a ping is due: to measure the service's time anew, or to learn whether the connection is alive. */
  ping: () => void;
  /** The connection is gone, whether another one will follow or not. */
  onDown: () => void;
}

const firstRetryMs = 1000;
const longestRetryMs = 30_000;
const watchEveryMs = 1000;
/** Silence after which a ping asks whether the connection is still there: it can hang without closing. */
const asksAfterMs = 10_000;
/**
 * How many times, once a second, a silent connection is checked before it is given up. Time alone would say little:
 * where the page stood still meanwhile, an answer may only wait to be read.
 */
const looks = { onQuickLine: 5, onUnknownLine: 15, atMost: 55 };

/** A connection to the service that comes back by itself, later each time that it fails. */
export class ServiceLine {
  readonly clock: ServerClock;
  #state: ConnectionState = "offline";
  #socket: WebSocket | null = null;
  #retryMs = firstRetryMs;
  #retry: ReturnType<typeof setTimeout> | undefined;
  #watch: ReturnType<typeof setInterval> | undefined;
  #heardMs = 0;
  #unanswered = 0;
  /**
   * Checks before this connection is given up. A line that took long to open also takes long to answer, unless it only
   * had to wait for the rider's network.
   */
  #mostLooks = looks.onUnknownLine;
  #closed = false;

  constructor(
    private readonly address: string,
    private readonly owner: Owner,
    private readonly deps: LineDeps,
  ) {
    this.clock = new ServerClock(deps.wallMs, deps.steadyMs);
  }

  get state(): ConnectionState {
    return this.#state;
  }
  get isOpen(): boolean {
    return this.#socket?.readyState === WebSocket.OPEN;
  }
  /** Bytes that haven't left yet. */
  get waitingBytes(): number {
    return this.#socket?.bufferedAmount ?? 0;
  }

  connect(): void {
    if (this.#closed) return;
    this.#forgetRetry();
    this.#drop();
    this.clock.hasJumped();
    this.#setState("connecting");
    let socket: WebSocket;
    try {
      socket = this.deps.open(this.address);
    } catch {
      this.lose();
      return;
    }
    this.#socket = socket;
    this.#hear();
    const begunMs = this.#heardMs;
    let openedMs = Infinity;
    // Begins before the connection opens: some never do.
    this.#watch = setInterval(() => this.#look(), watchEveryMs);
    // A connection that was replaced may still have something to tell, which is ignored.
    const whileOurs =
      <E extends Event>(run: (event: E) => void) =>
      (event: E) => {
        if (socket === this.#socket) run(event);
      };
    socket.addEventListener(
      "open",
      whileOurs(() => {
        this.#forgetRetry();
        this.#setState("connecting");
        this.#hear();
        openedMs = this.#heardMs;
        this.#mostLooks = Math.min(looks.atMost, looks.onQuickLine + Math.floor((openedMs - begunMs) / watchEveryMs));
        this.owner.onOpen();
      }),
    );
    socket.addEventListener(
      "message",
      whileOurs(({ data }: MessageEvent<unknown>) => {
        if (typeof data !== "string") return;
        this.#hear();
        if (this.#heardMs - openedMs < watchEveryMs) this.#mostLooks = looks.onQuickLine;
        this.owner.onText(data);
      }),
    );
    socket.addEventListener(
      "close",
      whileOurs(() => this.lose()),
    );
  }

  /** Sends a message, which is dropped while there is no connection. */
  say(message: ClientMessage): void {
    if (this.isOpen) this.#socket!.send(JSON.stringify(message));
  }

  /** To be called once the service has accepted this program. The next retry then comes soon again. */
  isWelcome(): void {
    this.#retryMs = firstRetryMs;
  }
  goOnline(): void {
    this.#setState("online");
  }

  /** Gives this connection up for a new one, not waiting for its end: one that hangs may not tell of it for minutes. */
  lose(): void {
    this.#drop();
    if (!this.#closed) this.#retryLater();
  }

  close(): void {
    if (this.#closed) return;
    this.#closed = true;
    this.#forgetRetry();
    this.#drop();
    this.#setState("offline");
  }

  #hear(): void {
    this.#heardMs = this.deps.steadyMs();
    this.#unanswered = 0;
  }

  #look(): void {
    // After a sleep, a ping is due at once: its answer shows that the connection has outlived the sleep, and tells the
    // service's time.
    if (this.clock.hasJumped()) this.#heardMs = -Infinity;
    if (this.deps.steadyMs() - this.#heardMs <= asksAfterMs) return;
    if (this.#unanswered === 0) this.owner.ping();
    if (this.#unanswered++ < this.#mostLooks) return;
    // Slow lines need longer to open: until the next attempt begins, this one may still succeed.
    if (this.isOpen) this.lose();
    else this.#retryLater();
  }

  #drop(): void {
    clearInterval(this.#watch);
    const socket = this.#socket;
    this.#socket = null;
    socket?.close();
    this.owner.onDown();
  }

  #retryLater(): void {
    this.#setState("offline");
    if (this.#retry !== undefined) return;
    this.#retry = setTimeout(() => this.connect(), this.#retryMs);
    this.#retryMs = Math.min(longestRetryMs, 2 * this.#retryMs);
  }

  #forgetRetry(): void {
    clearTimeout(this.#retry);
    this.#retry = undefined;
  }

  #setState(state: ConnectionState): void {
    if (state === this.#state) return;
    this.#state = state;
    this.owner.onState(state);
  }
}
