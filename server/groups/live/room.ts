import { sortGroupResults, type GroupResultRow } from "../../../src/core/groupResults";
import type { ClientMessage } from "../../../src/online/groups/protocol/messages";

/** One rider's connection. */
export interface Seat {
  /** Bytes that the other side hasn't taken yet. */
  readonly waitingBytes: number;
  send: (text: string) => void;
}

export interface Member {
  readonly id: string;
  readonly name: string;
  readonly bike?: string;
  readonly seat: Seat;
  /** As it goes out to everybody, and when it came. */
  row: string;
  rowAtMs: number;
  saidAtMs: number;
}

/** What is known of a ride before anybody is there. */
export interface RoomPlan {
  size: number;
  /** Null for a free ride, which has no line and no results. */
  startMs: number | null;
}

type Said = Extract<ClientMessage, { t: "s" | "fin" | "g" | "m" }>;

const staleMs = 5000;
const mostWaitingBytes = 64 * 1024;
/** Programs leave 1.5 s between two greetings or phrases; ways differ a little. */
const saysEveryMs = 1300;
const clocksMayDifferS = 10;

/** Riders who see each other. Their live values are in memory only, and gone when they leave. */
export class Room {
  readonly #members = new Map<string, Member>();
  /** By what each program proves to be the same rider with, so that a finish counts once however often it is sent. */
  readonly #finishes = new Map<string, GroupResultRow>();

  constructor(readonly id: string, readonly plan: RoomPlan, private readonly nowMs: () => number) {}

  get count(): number { return this.#members.size; }
  get isFull(): boolean { return this.count >= this.plan.size; }

  join(member: Member): void {
    for (const other of this.#members.values()) {
      other.seat.send(arrival(member));
      member.seat.send(arrival(other));
    }
    this.#members.set(member.id, member);
    if (this.#finishes.size > 0) member.seat.send(this.#results());
  }

  leave(id: string): void {
    if (this.#members.delete(id)) this.#tellAll(JSON.stringify({ t: "out", id }));
  }

  take(member: Member, message: Said): void {
    if (message.t === "s") {
      const { d, l, v, c, p, j } = message;
      member.row = JSON.stringify([member.id, d, l, v, c, p, j]);
      member.rowAtMs = this.nowMs();
      return;
    }
    if (message.t === "fin") {
      this.#finish(member, message);
      return;
    }
    if (this.nowMs() - member.saidAtMs < saysEveryMs) return;
    member.saidAtMs = this.nowMs();
    const text = JSON.stringify(message.t === "g" ? { t: "g", id: member.id, k: message.k } : { t: "m", id: member.id, m: message.m });
    const others = message.to ? message.to.flatMap((id) => this.#members.get(id) ?? []) : this.#members.values();
    for (const other of others) if (other !== member) other.seat.send(text);
  }

  /** One text for everybody, four times a second. Whoever reads too slowly misses some: nothing queues up. */
  tellRows(): void {
    const now = this.nowMs();
    const fresh = [...this.#members.values()].filter(({ row, rowAtMs }) => row !== "" && now - rowAtMs <= staleMs);
    if (fresh.length === 0 || this.count < 2) return;
    const text = `{"t":"r","r":[${fresh.map(({ row }) => row).join(",")}],"a":[${fresh.map(({ rowAtMs }) => Math.max(0, Math.round(now - rowAtMs))).join(",")}]}`;
    for (const { seat } of this.#members.values()) if (seat.waitingBytes < mostWaitingBytes) seat.send(text);
  }

  #finish({ id, name }: Member, { s, k, late }: Extract<Said, { t: "fin" }>): void {
    const { startMs } = this.plan;
    if (startMs === null || this.#finishes.has(k)) return;
    const sinceS = (this.nowMs() - startMs) / 1000;
    if (sinceS < 0 || s > sinceS + clocksMayDifferS) return;
    this.#finishes.set(k, [id, name, s, late ? 1 : 0]);
    this.#tellAll(this.#results());
  }

  #results(): string { return JSON.stringify({ t: "res", r: sortGroupResults([...this.#finishes.values()]) }); }
  #tellAll(text: string): void { for (const { seat } of this.#members.values()) seat.send(text); }
}

const arrival = ({ id, name, bike }: Member): string => JSON.stringify({ t: "in", id, name, b: bike });
