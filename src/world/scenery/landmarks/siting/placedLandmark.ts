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

/** Values that only some kinds have. Heights and distances count from the landmark's own. */
export interface LandmarkParams {
  /** Bridge: start and end of its span along the path, number of piers, and metres between the path's rows. */
  sa?: number;
  sb?: number;
  piers?: number;
  step?: number;
  /** Gallery: side on which the slope rises, 1 to the right of the road or -1 to the left. */
  side?: number;
  /** 1 where snow lies on the land around a gallery or retaining wall. */
  snowy?: number;
  /** Half the clear width of a portal or gallery. */
  w?: number;
  /** Portal: slope of the road as a fraction, positive if it rises out of the tunnel. */
  grade?: number;
  /** Weir: its width, that of its river, and the height of the ground below its house. */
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
  /** Metres beside the road, positive to the right. For a weir, its distance from the bridge. */
  lat: number;
  /** Radius of the circle that other landmarks keep out of; 0 if there is none. */
  r: number;
  /**
   * Rows along the road that give its shape. Bridge: x, z, height of the road, direction in x and z, height of the
   * ground. Gallery: the same without the ground. Retaining wall: x, z, top, foot, and the direction away from the road
   * in x and z.
   */
  path?: readonly (readonly number[])[];
  p?: LandmarkParams;
}
