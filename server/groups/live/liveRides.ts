import { randomInt } from "node:crypto";
import type { WebSocket } from "ws";
import type { SocketRoute } from "../../http/acceptSockets";
import { parseClientMessage } from "../../../src/online/groups/protocol/clientMessages";
import { Room, type Member, type RoomPlan } from "./room";

export interface LiveRidesOptions {
  nowMs: () => number;
  /** Null for a ride that doesn't exist or is long over. */
  planOf: (room: string) => Promise<RoomPlan | null>;
}

const rowsEveryMs = 250;
const pingEveryMs = 10_000;
/** Somebody who connects and says nothing. */
const greetsWithinMs = 10_000;
const idLetters = "abcdefghijklmnopqrstuvwxyz0123456789";
/** As long as the protocol allows: so many that none comes twice, not even after a restart. */
const newPeerId = () => Array.from({ length: 16 }, () => idLetters[randomInt(idLetters.length)]).join("");

/** The rooms of all rides under way. */
export class LiveRides {
  readonly #rooms = new Map<string, Room[]>();
  readonly #options: LiveRidesOptions;
  #ticking: NodeJS.Timeout | undefined;

  constructor(options: LiveRidesOptions) { this.#options = options; }

  get riders(): number { return [...this.#rooms.values()].flat().reduce((sum, { count }) => sum + count, 0); }

  readonly route: SocketRoute = { path: "/api/groups/live", payloadLimit: 2048, open: (socket) => this.#open(socket) };

  close(): void { clearInterval(this.#ticking); }

  #open(socket: WebSocket): void {
    let seated: { room: Room; member: Member } | null = null;
    let isGreeting = false;
    let answersAtMs = this.#options.nowMs();
    const alive = setInterval(() => {
      // A connection may hang without closing: the old self would ride beside the new one.
      if (this.#options.nowMs() - answersAtMs > 2.5 * pingEveryMs || !seated && !isGreeting) socket.terminate();
      else socket.ping();
    }, Math.min(pingEveryMs, greetsWithinMs));
    socket.on("pong", () => { answersAtMs = this.#options.nowMs(); });
    socket.on("close", () => {
      clearInterval(alive);
      if (seated) this.#leave(seated.room, seated.member.id);
      seated = null;
    });
    socket.on("message", async (data: Buffer, isBinary: boolean) => {
      const message = isBinary ? undefined : parseClientMessage(data.toString());
      if (!message) return;
      if (message.t === "tm") {
        socket.send(JSON.stringify({ t: "tm", c: message.c, s: this.#options.nowMs() }));
      } else if (message.t === "hi") {
        if (seated || isGreeting) return;
        isGreeting = true;
        const plan = await this.#options.planOf(message.room);
        if (socket.readyState !== socket.OPEN) return;
        seated = plan && this.#seat(socket, message.room, plan, message);
        if (!plan) socket.send('{"t":"end"}');
        else if (!seated) socket.send('{"t":"full"}');
      } else if (seated && (message.t === "s" || message.t === "fin" || message.t === "g" || message.t === "m")) {
        seated.room.take(seated.member, message);
      }
    });
  }

  #seat(socket: WebSocket, id: string, plan: RoomPlan, { name, b: bike }: { name: string; b?: string }): { room: Room; member: Member } | null {
    const rooms = this.#rooms.get(id) ?? [];
    let room = rooms.find(({ isFull }) => !isFull);
    if (!room) {
      // A planned ride has one list; on a free ride, the next ones meet in a room of their own.
      if (rooms.length > 0 && plan.startMs !== null) return null;
      room = new Room(id, plan, this.#options.nowMs);
      this.#rooms.set(id, [...rooms, room]);
    }
    const seat = { get waitingBytes() { return socket.bufferedAmount; }, send: (text: string) => { if (socket.readyState === socket.OPEN) socket.send(text); } };
    const member: Member = { id: newPeerId(), name, bike, seat, row: "", rowAtMs: 0, saidAtMs: -Infinity };
    seat.send(JSON.stringify({ t: "hi", id: member.id, now: this.#options.nowMs(), f: 1 }));
    room.join(member);
    this.#ticking ??= setInterval(() => { for (const each of this.#rooms.values()) for (const one of each) one.tellRows(); }, rowsEveryMs);
    return { room, member };
  }

  #leave(room: Room, id: string): void {
    room.leave(id);
    if (room.count > 0) return;
    const left = (this.#rooms.get(room.id) ?? []).filter((other) => other !== room);
    if (left.length > 0) this.#rooms.set(room.id, left);
    else this.#rooms.delete(room.id);
    if (this.#rooms.size > 0) return;
    clearInterval(this.#ticking);
    this.#ticking = undefined;
  }
}
