import type { LobbyCounts } from "../live/eventLobbySocket";

/** How many computer riders keep somebody company who would ride alone. */
export function companionCount(isOnline: boolean, counts: LobbyCounts | undefined, isRegistered: boolean): number {
  if (!isOnline) return 3;
  const others = counts ? Math.max(0, counts.registered - (isRegistered ? 1 : 0)) + counts.present : 0;
  return others > 0 ? 0 : 2;
}
