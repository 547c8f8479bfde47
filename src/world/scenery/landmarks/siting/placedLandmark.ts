/** All landmarks that a route can have beside its road. The names are the ones its pictures and files go by. */
export type RouteLandmarkKind =
  | "burg"
  | "steinbruecke"
  | "wehr"
  | "tunnelportal"
  | "lawinengalerie"
  | "passschild"
  | "steinkreuz"
  | "stuetzmauer"
  | "leuchtturm"
  | "hafenmole"
  | "holzkirche"
  | "eisstockbahn"
  | "fischerhafen"
  | "felsbogen"
  | "aussichtspunkt"
  | "marktplatz"
  | "windmuehle";

/** What only some kinds have. Heights and distances count from the landmark's own. */
export interface LandmarkParams {
  /** Of a bridge: its span along the path, its piers, and the path's step. */
  sa?: number;
  sb?: number;
  piers?: number;
  step?: number;
  /** The uphill side of a gallery. */
  side?: number;
  /** 1 where snow lies on the land around a gallery or retaining wall. */
  snowy?: number;
  /** Half the clear width of a portal or gallery. */
  w?: number;
  /** Of the road, as a fraction, out of the tunnel. */
  grade?: number;
  /** Of a weir, its river, and the ground below its house. */
  width?: number;
  river?: number;
  bank?: number;
  /** Length of a mole. */
  len?: number;
  /** Where a retaining wall begins and ends along the road. */
  from?: number;
  to?: number;
}

/** A landmark that this route has beside its road. */
export interface PlacedLandmark {
  kind: RouteLandmarkKind;
  x: number;
  /** Altitude of its base. */
  y: number;
  z: number;
  /** Its front looks along (sin, cos) in x and z. */
  yaw: number;
  /** Route distance. */
  at: number;
  /** Metres beside the road, positive to the right. A weir's is the way to its bridge. */
  lat: number;
  /** Other landmarks keep out of this circle; 0 keeps nothing clear of them. */
  r: number;
  /**
   * Its shape along the road. Bridge: x, z, road, direction in x and z, ground. Gallery: the same without the ground.
   * Retaining wall: x, z, top, foot, and the way from the road in x and z.
   */
  path?: readonly (readonly number[])[];
  p?: LandmarkParams;
}
