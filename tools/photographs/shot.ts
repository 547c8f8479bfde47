import type { Size } from "../../tests/tools/pictures";

/** Which file below assets/ a photograph is for. */
export interface PhotographFile {
  file: string;
  size: Size;
  /** How wide the second copy beside it is, "-small" by name. */
  smallWidth?: number;
  /** The same for a copy that is "-middle" by name. */
  middleWidth?: number;
  /** Of an AVIF, for one that the first view of a page waits for. */
  quality?: number;
}

/** One photograph of a world. */
export interface Shot extends PhotographFile {
  /** For the page that moves along a route: place, hour, weather and camera. */
  look: string;
}

/** As the program's own screens show them. */
export const wide: Size = { width: 1200, height: 525 };
