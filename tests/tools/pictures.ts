import type { Page } from "playwright";

export interface Size {
  width: number;
  height: number;
}

/** Red, green and blue of each pixel, 0 to 255, row by row from the top. */
export interface Pixels extends Size {
  data: Uint8Array;
}

/** Something worth looking at. A file `*.pictures.ts` beside the code exports a list of these as its default. */
export interface Picture {
  /** Also the file's name: lower case, words joined by dashes. */
  name: string;
  /** Address on the development server, such as "/app/". */
  address: string;
  /** Each size in each language gives one picture. */
  sizes?: readonly Size[];
  languages?: readonly ("de" | "en")[];
  /** Runs before the page loads, to store settings or simulate answers. */
  prepare?(page: Page): Promise<unknown>;
  /** Runs after the page has loaded: clicks, presses keys, or waits for what should be seen. */
  show?(page: Page): Promise<unknown>;
  /** File below assets/ that `npm run pictures NAME -- --keep` writes the picture to. */
  asset?: string;
  /** Returns lines to print below the file's name. */
  judge?(pixels: Pixels): readonly string[];
}

export const desktop: Size = { width: 1280, height: 720 };
export const phone: Size = { width: 390, height: 844 };
