import { sortGroupResults, type GroupResultRow } from "../../../src/core/groupResults";
import type { ClientMessage } from "../../../src/online/groups/protocol/messages";
import { hashText } from "../../storage/tokens";

/** One rider's connection. */
export interface Seat {
  /** Bytes that the other side hasn't taken yet. */
  readonly waitingBytes: number;
  /** What everybody gets comes as bytes, made once: a copy for each would keep the machine busy with clearing up. */
  send: (text: string | Buffer) => void;
}

export interface Member {
  readonly id: string;
  readonly name: string;
  readonly bike?: string;
  readonly seat: Seat;
  /** As it goes out to everybody, when it came and how far along the road it was. */
  row: string;
  rowAtMs: number;
  distanceM: number;
  saidAtMs: number;
}

/** What is known of a ride before anybody is there. */
export interface RoomPlan {
  size: number;
  /** Null for a free ride, which has no line and no results. */
  startMs: number | null;
  /** Who had arrived before this room opened. */
  finished?: ReadonlyMap<string, GroupResultRow>;
  keepFinish?: (token: string, row: GroupResultRow) => void;
}

type Said = Extract<ClientMessage, { t: "s" | "fin" | "g" | "m" }>;

const staleMs = 5000;
/** In larger rooms, only riders near by are told of each other four times a second, and everybody else once. */
const closeRoom = 50;
const cellM = 500;
const fullEveryTicks = 4;
const mostWaitingBytes = 64 * 1024;
/** Programs leave 1.5 s between two greetings or phrases; ways differ a little. */
const saysEveryMs = 1300;
const clocksMayDifferS = 10;

/** Riders who see each other. Their live values are in memory only, and gone when they leave. */
export class Room {
  readonly #members = new Map<string, Member>();
  /** By what each program proves to be the same rider with, so that a finish counts once however often it is sent. */
  readonly #finishes: Map<string, GroupResultRow>;
  #hasNewFinish = false;
  #ticks = 0;

  /** How old rows are doesn't depend on the clock that the machine may correct. */
  constructor(readonly id: string, readonly plan: RoomPlan, private readonly nowMs: () => number, private readonly steadyMs = nowMs) {
    this.#finishes = new Map(plan.finished);
  }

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
      member.rowAtMs = this.steadyMs();
      member.distanceM = d;
      return;
    }
    if (message.t === "fin") {
      this.#finish(member, message);
      return;
    }
    const now = this.steadyMs();
    if (now - member.saidAtMs < saysEveryMs) return;
    member.saidAtMs = now;
    const text = JSON.stringify(message.t === "g" ? { t: "g", id: member.id, k: message.k } : { t: "m", id: member.id, m: message.m });
    const others = message.to ? message.to.flatMap((id) => this.#members.get(id) ?? []) : this.#members.values();
    for (const other of others) if (other !== member) other.seat.send(text);
  }

  /** Four times a second. Whoever reads too slowly misses rows: nothing queues up. */
  tick(): void {
    const isFullTick = this.#ticks++ % fullEveryTicks === 0;
    if (this.#hasNewFinish && (isFullTick || this.count <= closeRoom)) {
      this.#hasNewFinish = false;
      this.#tellAll(this.#results());
    }
    const now = this.steadyMs();
    const fresh = [...this.#members.values()].filter(({ row, rowAtMs }) => row !== "" && now - rowAtMs <= staleMs);
    if (fresh.length === 0 || this.count < 2) return;
    if (isFullTick || this.count <= closeRoom) {
      // The same for everybody: they skip their own row.
      const rows = rowsOf(fresh, now);
      for (const member of this.#members.values()) tellRows(member, rows);
      return;
    }
    const cells = new Map<number, Member[]>();
    for (const member of fresh) {
      const cell = cells.get(cellOf(member));
      if (cell) cell.push(member);
      else cells.set(cellOf(member), [member]);
    }
    for (const [cell, riders] of cells) {
      const rows = rowsOf([cell - 1, cell, cell + 1].flatMap((near) => cells.get(near) ?? []), now);
      for (const member of riders) tellRows(member, rows);
    }
  }

  #finish({ id, name }: Member, { s, k, late }: Extract<Said, { t: "fin" }>): void {
    const { startMs } = this.plan;
    const token = hashText(k);
    // Nobody arrives twice in one ride, whatever they say.
    if (startMs === null || this.#finishes.has(token) || [...this.#finishes.values()].some(([peer]) => peer === id)) return;
    const sinceS = (this.nowMs() - startMs) / 1000;
    if (sinceS < 0 || s > sinceS + clocksMayDifferS) return;
    const row: GroupResultRow = [id, name, s, late ? 1 : 0];
    this.#finishes.set(token, row);
    this.#hasNewFinish = true;
    this.plan.keepFinish?.(token, row);
  }

  #results(): string { return JSON.stringify({ t: "res", r: sortGroupResults([...this.#finishes.values()]) }); }
  #tellAll(text: string): void {
    const bytes = Buffer.from(text);
    for (const { seat } of this.#members.values()) seat.send(bytes);
  }
}

const arrival = ({ id, name, bike }: Member): string => JSON.stringify({ t: "in", id, name, b: bike });
const cellOf = ({ distanceM }: Member): number => Math.floor(distanceM / cellM);

const rowsOf = (members: readonly Member[], now: number): Buffer =>
  Buffer.from(`{"t":"r","r":[${members.map(({ row }) => row).join(",")}],"a":[${members.map(({ rowAtMs }) => Math.max(0, Math.round(now - rowAtMs))).join(",")}]}`);

function tellRows({ seat }: Member, rows: Buffer): void {
  if (seat.waitingBytes < mostWaitingBytes) seat.send(rows);
}
