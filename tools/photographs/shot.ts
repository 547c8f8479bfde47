import type { Size } from "../../tests/tools/pictures";

/** One photograph of a world: which file below assets/ it is for, and where it is taken. */
export interface Shot {
  file: string;
  size: Size;
  /** How wide the second copy beside it is, "-small" by name. */
  smallWidth?: number;
  /** The same for a copy that is "-middle" by name. */
  middleWidth?: number;
  /** For the page that moves along a route: place, hour, weather and camera. */
  look: string;
}
