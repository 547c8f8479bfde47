import type { GroupResultRow } from "../../../src/core/groupResults";
import type { ServiceMessage } from "../../../src/online/groups/protocol/messages";

export interface ToldRow {
  id: string;
  /** The rider's live values as JSON, in the form in which programs get them. */
  row: string;
  /** Milliseconds since they were reported. A time would be of no use, since each machine has a clock of its own. */
  ageMs: number;
  distanceM: number;
}

/** What a room tells about its own riders. All of it can be written as JSON. */
export type RoomNews =
  /** Sent by a room that has just opened. The other rooms of this address then name their riders again. */
  | { t: "who" }
  | Extract<ServiceMessage, { t: "in" | "out" }>
  | { t: "rows"; rows: readonly ToldRow[] }
  /** For everybody else in the room, unless `to` names some riders. */
  | { t: "say"; said: Extract<ServiceMessage, { t: "g" | "m" }>; to?: readonly string[] }
  | { t: "fin"; token: string; row: GroupResultRow }
  /** The ride is cancelled. */
  | Extract<ServiceMessage, { t: "end" }>;

/**
 * Carries news between rooms of the same address. Riders of one room may be connected to several machines, each with
 * such a room. A room also learns of its own riders this way, so its own news must be delivered before `emit` returns.
 * For one machine, Node's `EventEmitter` will do.
 */
export interface Exchange {
  on(address: string, hear: (news: RoomNews) => void): unknown;
  off(address: string, hear: (news: RoomNews) => void): unknown;
  emit(address: string, news: RoomNews): unknown;
}
