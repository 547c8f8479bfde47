/** A model, and the size in which it is placed. Without one, it keeps its own. */
export interface PropSpec {
  /** Name of the model's file. A "#" with a number behind it tells variants apart. */
  name: string;
  /** Height in metres. */
  h?: number;
  /** Metres of one piece along its x axis, for what is lined up, such as a fence. */
  len?: number;
}
