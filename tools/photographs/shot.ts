import type { Size } from "../../tests/tools/pictures";

/** Which file below assets/ a photograph is for. */
export interface PhotographFile {
  file: string;
  size: Size;
  /** Width of a smaller copy beside it, whose name ends in "-small". */
  smallWidth?: number;
  /** Width of another copy beside it, whose name ends in "-middle". */
  middleWidth?: number;
  /** Quality of an AVIF file, for one that the first view of a page waits for. */
  quality?: number;
}

/** One photograph of a world. */
export interface Shot extends PhotographFile {
  /** Query of the page that moves along a route: place, hour, weather and camera. */
  look: string;
}

/** Size of the pictures on the program's own screens. */
export const wide: Size = { width: 1200, height: 525 };
