import { sortGroupResults, type GroupResultRow } from "../../../src/core/groupResults";
import type { ClientMessage } from "../../../src/online/groups/protocol/messages";
import type { Limit } from "../../http/limit";
import { hashText } from "../../storage/tokens";
import type { Exchange, RoomNews, ToldRow } from "./exchange";

/** One rider's connection. */
export interface Seat {
  /** Bytes that the other side hasn't taken yet. */
  readonly waitingBytes: number;
  /**
   * Messages for everybody come as bytes that are made once: a copy for each rider would keep the garbage collector
   * busy.
   */
  send: (text: string | Buffer) => void;
}

/**
 * A rider's latest live values. Changed in place, since thousands of new objects a second would keep the garbage
 * collector busy.
 */
interface LiveRow {
  /** The values as JSON for everybody, when they came, and the rider's place along the road then. */
  row: string;
  rowAtMs: number;
  distanceM: number;
}

/** Somebody who is connected to this machine, with the row that the room hasn't told yet. */
export interface Member extends LiveRow {
  readonly id: string;
  readonly name: string;
  readonly bike?: string;
  /** A home, a studio or a part of a mobile network. */
  readonly network: string;
  readonly seat: Seat;
  /** From when on another greeting or phrase is on time. One may come up to `mostAheadMs` earlier. */
  saysAgainMs: number;
}

/** Somebody in the room, on whichever machine. */
interface Rider extends LiveRow {
  readonly arrival: Extract<RoomNews, { t: "in" }>;
}

/** What is known of a ride before anybody is there. */
export interface RoomPlan {
  size: number;
  /** Null for a free ride, which has no line and no results. */
  startMs: number | null;
  /** Shortest time in which a rider can possibly arrive. */
  shortestS?: number;
  /** Who had arrived before this room opened. */
  finished?: ReadonlyMap<string, GroupResultRow>;
  keepFinish?: (token: string, row: GroupResultRow) => void;
}

export interface RoomOptions {
  exchange: Exchange;
  nowMs: () => number;
  /** Steady clock for the age of rows, since the machine may correct the one that `nowMs` reads. */
  steadyMs: () => number;
  /** Limits finishes by ride and network. Otherwise one network could fill the list of results. */
  newFinishes: Limit;
}

type Said = Extract<ClientMessage, { t: "s" | "fin" | "g" | "m" }>;

const staleMs = 5000;
/** In larger rooms, riders are told four times a second of those near by, but only once of everybody else. */
const closeRoom = 50;
const cellM = 500;
const fullEveryTicks = 4;
const mostWaitingBytes = 64 * 1024;
/** Programs leave 1.5 s between two greetings or phrases. Where a line stalls, a few of them arrive together. */
const [saysEveryMs, mostAheadMs] = [1300, 4000];
const clocksMayDifferS = 10;
/**
 * Most riders from one network, so that nobody takes all seats. 60 riders behind one address may all come back before
 * their lost connections are noticed.
 */
const mostOfOneNetwork = 120;

/** Address in the `Exchange` under which the rooms of one ride share their news. */
export const roomAddress = (id: string, number: number): string => `${id}/${number}`;

/** Riders who see each other. Their live values are in memory only, and gone when they leave. */
export class Room {
  readonly #members = new Map<string, Member>();
  readonly #riders = new Map<string, Rider>();
  /** Finishes by the hash of a token that each program keeps, so that a finish counts once however often it is sent. */
  readonly #finishes: Map<string, GroupResultRow>;
  #hasNewFinish = false;
  #ticks = 0;
  readonly #address: string;
  readonly #options: RoomOptions;

  /** `number` tells the rooms of one free ride apart. */
  constructor(
    readonly id: string,
    readonly number: number,
    readonly plan: RoomPlan,
    options: RoomOptions,
  ) {
    this.#finishes = new Map(plan.finished);
    this.#address = roomAddress(id, number);
    this.#options = options;
    options.exchange.on(this.#address, this.#hear);
    this.#publish({ t: "who" });
  }

  /** How many riders of this room are connected to this machine. */
  get count(): number {
    return this.#members.size;
  }

  hasSeatFor(network: string): boolean {
    if (this.#riders.size >= this.plan.size) return false;
    let neighbours = 0;
    for (const member of this.#members.values()) if (member.network === network) neighbours++;
    return neighbours < mostOfOneNetwork;
  }

  join(member: Member): void {
    for (const { arrival } of this.#riders.values()) member.seat.send(JSON.stringify(arrival));
    this.#publish(arrivalOf(member));
    this.#members.set(member.id, member);
    if (this.#finishes.size > 0) member.seat.send(this.#results());
  }

  leave(id: string): void {
    if (this.#members.delete(id)) this.#publish({ t: "out", id });
  }

  /** Stops listening for news. Has to be called when the last member has left. */
  close(): void {
    this.#options.exchange.off(this.#address, this.#hear);
  }

  take(member: Member, message: Said): void {
    const now = this.#options.steadyMs();
    if (message.t === "s") {
      const { d, l, v, c, p, j } = message;
      member.row = JSON.stringify([member.id, d, l, v, c, p, j]);
      member.rowAtMs = now;
      member.distanceM = d;
      return;
    }
    if (message.t === "fin") {
      this.#finish(member, message);
      return;
    }
    const dueMs = Math.max(now, member.saysAgainMs);
    if (dueMs - now > mostAheadMs) return;
    member.saysAgainMs = dueMs + saysEveryMs;
    this.#publish({
      t: "say",
      said: message.t === "g" ? { t: "g", id: member.id, k: message.k } : { t: "m", id: member.id, m: message.m },
      to: message.to,
    });
  }

  /** Sends the riders' live values, four times a second. Nothing queues up: whoever reads too slowly misses some. */
  tick(): void {
    const now = this.#options.steadyMs();
    this.#publishRows(now);
    const isForAll = this.#ticks++ % fullEveryTicks === 0 || this.#riders.size <= closeRoom;
    if (this.#hasNewFinish && isForAll) {
      this.#hasNewFinish = false;
      this.#tellAll(this.#results());
    }
    const fresh = [...this.#riders.values()].filter(({ row, rowAtMs }) => row !== "" && now - rowAtMs <= staleMs);
    if (fresh.length === 0 || this.#riders.size < 2) return;
    if (isForAll) {
      // One text for everybody: programs skip their own rider's row.
      const text = rowsOf(fresh, now);
      for (const member of this.#members.values()) tellRows(member, text);
      return;
    }
    const cells = new Map<number, Rider[]>();
    for (const rider of fresh) {
      const cell = cells.get(cellOf(rider));
      if (cell) cell.push(rider);
      else cells.set(cellOf(rider), [rider]);
    }
    for (const [cell, riders] of cells) {
      const members = riders.flatMap(({ arrival }) => this.#members.get(arrival.id) ?? []);
      if (members.length === 0) continue;
      const text = rowsOf(
        [cell - 1, cell, cell + 1].flatMap((near) => cells.get(near) ?? []),
        now,
      );
      for (const member of members) tellRows(member, text);
    }
  }

  #publish(news: RoomNews): void {
    this.#options.exchange.emit(this.#address, news);
  }

  readonly #hear = (news: RoomNews): void => {
    switch (news.t) {
      case "who":
        for (const member of this.#members.values()) this.#publish(arrivalOf(member));
        break;
      case "in":
        if (this.#riders.has(news.id)) break;
        this.#riders.set(news.id, { arrival: news, row: "", rowAtMs: 0, distanceM: 0 });
        this.#tellAll(JSON.stringify(news));
        break;
      case "out":
        if (this.#riders.delete(news.id)) this.#tellAll(JSON.stringify(news));
        break;
      case "rows":
        this.#hearRows(news.rows);
        break;
      case "say": {
        const others = news.to ? news.to.flatMap((id) => this.#members.get(id) ?? []) : this.#members.values();
        const text = JSON.stringify(news.said);
        for (const { id, seat } of others) if (id !== news.said.id) seat.send(text);
        break;
      }
      case "fin":
        if (this.#finishes.has(news.token)) break;
        this.#finishes.set(news.token, news.row);
        this.#hasNewFinish = true;
        break;
      case "end":
        this.#tellAll(JSON.stringify(news));
    }
  };

  #publishRows(now: number): void {
    const rows: ToldRow[] = [];
    for (const member of this.#members.values()) {
      if (member.row === "") continue;
      rows.push({ id: member.id, row: member.row, ageMs: now - member.rowAtMs, distanceM: member.distanceM });
      member.row = "";
    }
    if (rows.length > 0) this.#publish({ t: "rows", rows });
  }

  #hearRows(rows: readonly ToldRow[]): void {
    const now = this.#options.steadyMs();
    for (const { id, row, ageMs, distanceM } of rows) {
      const rider = this.#riders.get(id);
      if (!rider) continue;
      rider.row = row;
      rider.rowAtMs = now - ageMs;
      rider.distanceM = distanceM;
    }
  }

  #finish({ id, name, network }: Member, { s, k, late }: Extract<Said, { t: "fin" }>): void {
    const { startMs, shortestS = 0 } = this.plan;
    const token = hashText(k);
    // Nobody arrives twice in one ride, whatever they say.
    if (startMs === null || this.#finishes.has(token) || [...this.#finishes.values()].some(([peer]) => peer === id))
      return;
    const sinceS = (this.#options.nowMs() - startMs) / 1000;
    if (s < shortestS || s > sinceS + clocksMayDifferS || !this.#options.newFinishes.take(`${this.id} ${network}`))
      return;
    const row: GroupResultRow = [id, name, s, late ? 1 : 0];
    this.#publish({ t: "fin", token, row });
    this.plan.keepFinish?.(token, row);
  }

  #results(): string {
    return JSON.stringify({ t: "res", r: sortGroupResults([...this.#finishes.values()]) });
  }
  #tellAll(text: string): void {
    const bytes = Buffer.from(text);
    for (const { seat } of this.#members.values()) seat.send(bytes);
  }
}

const arrivalOf = ({ id, name, bike }: Member): Extract<RoomNews, { t: "in" }> => ({ t: "in", id, name, b: bike });
const cellOf = ({ distanceM }: Rider): number => Math.floor(distanceM / cellM);

const rowsOf = (riders: readonly Rider[], now: number): Buffer =>
  Buffer.from(
    `{"t":"r","r":[${riders.map(({ row }) => row).join(",")}],"a":[${riders.map(({ rowAtMs }) => Math.max(0, Math.round(now - rowAtMs))).join(",")}]}`,
  );

function tellRows({ seat }: Member, rows: Buffer): void {
  if (seat.waitingBytes < mostWaitingBytes) seat.send(rows);
}
