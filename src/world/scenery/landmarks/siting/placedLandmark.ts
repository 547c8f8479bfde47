/** A landmark that this route has beside its road. */
export interface PlacedLandmark {
  kind: string;
  x: number;
  /** Of its base. */
  y: number;
  z: number;
  /** Its front looks along (sin, cos) in x and z. */
  yaw: number;
  /** Route distance. */
  at: number;
  /** Metres beside the road, positive to the right. */
  lat: number;
  /** Kept clear around it; 0 keeps nothing clear. */
  r: number;
}
