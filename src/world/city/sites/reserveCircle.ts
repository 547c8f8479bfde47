import type { Circle } from "../../records";

/** Ground that the ordinary city leaves free. */
export interface ReserveCircle extends Circle {
  /** No house may stand in it at all, not even in the row along the street. */
  ohneHaeuser: boolean;
}
