import type { WorldLayout } from "../records";

/** Exits within this distance after a first one belong to one crossing. */
export const crossingM = 150;

/** A crossing as signs show it. */
export interface JunctionMark {
  atM: number;
  left: boolean;
  right: boolean;
}

export function junctionMarks({ junctions }: Pick<WorldLayout, "junctions">): JunctionMark[] {
  const marks: JunctionMark[] = [];
  for (const { atM, side } of junctions.toSorted((a, b) => a.atM - b.atM)) {
    let mark = marks.at(-1);
    if (!mark || atM - mark.atM > crossingM) marks.push((mark = { atM, left: false, right: false }));
    mark[side < 0 ? "left" : "right"] = true;
  }
  return marks;
}
