import type { ClientMessage } from "../protocol/messages";

export type ConnectionState = "connecting" | "online" | "offline";

export interface LineDeps {
  open: (address: string) => WebSocket;
  /** A clock that nobody corrects. */
  steadyMs: () => number;
}

export const pageLine: LineDeps = { open: (address) => new WebSocket(address), steadyMs: () => performance.now() };

interface Owner {
  onState: (state: ConnectionState) => void;
  onOpen: () => void;
  onText: (text: string) => void;
  /** The connection is gone, whether another one will follow or not. */
  onDown: () => void;
}

const firstRetryMs = 1000;
const longestRetryMs = 30_000;

/** A connection to the service that comes back by itself, later each time that it fails. */
export class ServiceLine {
  #state: ConnectionState = "offline";
  #socket: WebSocket | null = null;
  #retryMs = firstRetryMs;
  #retry: ReturnType<typeof setTimeout> | undefined;
  #heardMs = 0;
  #closed = false;

  constructor(private readonly address: string, private readonly owner: Owner, private readonly deps: LineDeps) {}

  get state(): ConnectionState { return this.#state; }
  get isOpen(): boolean { return this.#socket?.readyState === WebSocket.OPEN; }
  /** Bytes that haven't left yet. */
  get waitingBytes(): number { return this.#socket?.bufferedAmount ?? 0; }
  /** Since the service last said anything, or since the connection began. */
  get silentMs(): number { return this.deps.steadyMs() - this.#heardMs; }

  connect(): void {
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
    // One that has been replaced may still have something to tell.
    const whileOurs = <E extends Event>(run: (event: E) => void) => (event: E) => { if (socket === this.#socket) run(event); };
    socket.addEventListener("open", whileOurs(() => this.owner.onOpen()));
    socket.addEventListener("message", whileOurs(({ data }: MessageEvent<unknown>) => {
      if (typeof data !== "string") return;
      this.#heardMs = this.deps.steadyMs();
      this.owner.onText(data);
    }));
    socket.addEventListener("close", whileOurs(() => this.lose()));
  }

  /** Dropped while there is no connection. */
  say(message: ClientMessage): void {
    if (this.isOpen) this.#socket!.send(JSON.stringify(message));
  }

  /** The service has taken this program in. */
  isWelcome(): void { this.#retryMs = firstRetryMs; }
  goOnline(): void { this.#setState("online"); }

  /** Gives this connection up for a new one, not waiting for its end: one that hangs may not tell of it for minutes. */
  lose(): void {
    this.#drop();
    if (!this.#closed) this.#retryLater();
  }

  close(): void {
    if (this.#closed) return;
    this.#closed = true;
    clearTimeout(this.#retry);
    this.#drop();
    this.#setState("offline");
  }

  #drop(): void {
    const socket = this.#socket;
    this.#socket = null;
    socket?.close();
    this.owner.onDown();
  }

  #retryLater(): void {
    this.#setState("offline");
    this.#retry = setTimeout(() => this.connect(), this.#retryMs);
    this.#retryMs = Math.min(longestRetryMs, 2 * this.#retryMs);
  }

  #setState(state: ConnectionState): void {
    if (state === this.#state) return;
    this.#state = state;
    this.owner.onState(state);
  }
}
