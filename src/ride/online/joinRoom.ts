import type { BikeType } from "../../core/settings";
import type { GroupRideSocket, GroupSocketHandlers } from "../../online/groups/live/groupRideSocket";

/** The connection to everybody in the same room. */
export type RoomLink = Pick<
  GroupRideSocket,
  "state" | "send" | "close" | "finish" | "greet" | "say" | "social" | "ownIds" | "clock"
>;
export type JoinRoom = (
  room: string,
  name: string,
  handlers: GroupSocketHandlers,
  bikeType: BikeType,
) => RoomLink | null;
