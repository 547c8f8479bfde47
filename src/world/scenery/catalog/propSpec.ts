/** A model, and the size in which it is placed. Without one, it keeps its own. */
export interface PropSpec {
  /** Of its file. A "#" with a number behind it tells variants apart. */
  name: string;
  /** Height in metres. */
  h?: number;
  /** Of what is lined up, such as a fence: metres of one piece along its x axis. */
  len?: number;
}
