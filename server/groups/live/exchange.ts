import type { GroupResultRow } from "../../../src/core/groupResults";
import type { ServiceMessage } from "../../../src/online/groups/protocol/messages";

export interface ToldRow {
  id: string;
  /** As it goes out to programs. */
  row: string;
  /** No time, since each machine has a clock of its own. */
  ageMs: number;
  distanceM: number;
}

/** What a room tells of its own riders. All of it can be written as JSON. */
export type RoomNews =
  /** From a room that has just opened: the others name their riders again. */
  | { t: "who" }
  | Extract<ServiceMessage, { t: "in" | "out" }>
  | { t: "rows"; rows: readonly ToldRow[] }
  /** To everybody else unless `to` names riders. */
  | { t: "say"; said: Extract<ServiceMessage, { t: "g" | "m" }>; to?: readonly string[] }
  | { t: "fin"; token: string; row: GroupResultRow }
  /** The ride is cancelled. */
  | Extract<ServiceMessage, { t: "end" }>;

/**
 * Riders of one room may be connected to several machines, each with a room of the same address.
 * All that these rooms know of riders comes through here, also of their own: those must be heard before `emit` returns.
 * Node's `EventEmitter` does for one machine.
 */
export interface Exchange {
  on(address: string, hear: (news: RoomNews) => void): unknown;
  off(address: string, hear: (news: RoomNews) => void): unknown;
  emit(address: string, news: RoomNews): unknown;
}
