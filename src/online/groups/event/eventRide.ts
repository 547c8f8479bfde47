/** A ride that starts for everybody at the same moment. */
export interface EventRideInfo {
  /** Also the id of the room in which riders see each other. */
  id: string;
  title: string;
  kind: "group" | "race";
  /** Server time in ms. */
  startAt: number;
  /** The pace of the group in W/kg. */
  wkg: readonly [low: number, high: number] | null;
  /** Whether the group is kept together, however strong its riders are. */
  together: boolean;
  /** Names of those who have joined a planned ride. */
  riders?: readonly string[];
  /** Proves that a finish is this rider's. */
  token?: string;
  /** Server time minus this machine's, as it was known before the ride. */
  offsetMs?: number;
}
