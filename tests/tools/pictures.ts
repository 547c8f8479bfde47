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
  /** Where on the development server it is, such as "/app/". */
  address: string;
  /** Each size in each language gives one picture. */
  sizes?: readonly Size[];
  languages?: readonly ("de" | "en")[];
  /** Before the page loads: stored settings, simulated answers. */
  prepare?(page: Page): Promise<unknown>;
  /** After it has loaded: clicks, keys, waiting for what should be seen. */
  show?(page: Page): Promise<unknown>;
  /** A file below assets/ that it becomes with `npm run pictures NAME -- --keep`. */
  asset?: string;
  /** Lines to print below the file's name. */
  judge?(pixels: Pixels): readonly string[];
}

export const desktop: Size = { width: 1280, height: 720 };
export const phone: Size = { width: 390, height: 844 };
