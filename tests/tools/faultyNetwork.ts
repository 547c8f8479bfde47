import { EventEmitter } from "node:events";
import type { IncomingMessage } from "node:http";
import type { WebSocket as ServiceSocket } from "ws";
import type { SocketRoute } from "../../server/http/acceptSockets";
import { FakeSocket } from "./fakeSocket";

const open = 1;
const closed = 3;

interface Conditions {
  /** How long a message takes one way. */
  delayMs: () => number;
  steadyMs: () => number;
  /** Null while the service is down. */
  service: () => SocketRoute | null;
}

class ProgramEnd extends FakeSocket {
  constructor(private readonly wire: Wire) {
    super();
  }
  override send(text: string, times = 1): void {
    this.wire.carry("up", () => {
      for (let i = 0; i < times; i++) this.wire.serviceEnd.emit("message", Buffer.from(text), false);
    });
  }
  override close(): void {
    super.close();
    this.wire.carry("up", () => this.wire.serviceEnd.end());
  }
}

class ServiceEnd extends EventEmitter {
  readonly OPEN = open;
  readyState = open;
  /** What the program hasn't read yet. */
  bufferedAmount = 0;
  constructor(private readonly wire: Wire) {
    super();
  }
  send(text: string | Buffer): void {
    this.wire.carry("down", () => this.wire.programEnd.hearText(text.toString()));
  }
  ping(): void {
    this.wire.carry("down", () => this.wire.carry("up", () => this.emit("pong")));
  }
  terminate(): void {
    this.end();
    this.wire.carry("down", () => this.wire.programEnd.cut());
  }
  end(): void {
    if (this.readyState === closed) return;
    this.readyState = closed;
    this.emit("close");
  }
}

/** One connection. Its messages come late, but in order; those of an older one may still arrive beside them. */
export class Wire {
  readonly programEnd = new ProgramEnd(this);
  readonly serviceEnd = new ServiceEnd(this);
  /** Until this time nothing gets through, and neither end is told. */
  hangsUntilMs = 0;
  readonly #lastMs = { up: 0, down: 0 };

  constructor(private readonly conditions: Conditions) {
    this.carry("up", () => {
      const service = conditions.service();
      if (!service) return this.carry("down", () => this.programEnd.cut());
      service.open(this.serviceEnd as unknown as ServiceSocket, {} as IncomingMessage);
      return this.carry("down", () => this.programEnd.open());
    });
  }

  carry(way: "up" | "down", arrive: () => void): void {
    const nowMs = this.conditions.steadyMs();
    const atMs = Math.max(this.#lastMs[way], nowMs + this.conditions.delayMs(), this.hangsUntilMs);
    this.#lastMs[way] = atMs;
    if (atMs < Infinity) setTimeout(arrive, atMs - nowMs);
  }

  cut(): void {
    this.programEnd.cut();
    this.serviceEnd.end();
  }
}
