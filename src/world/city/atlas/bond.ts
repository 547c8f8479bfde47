import { fract } from "../../../core/numbers";

/** Which stone a point of a surface lies on, and where on it. */
export interface BondPlace {
  column: number;
  course: number;
  across: number;
  up: number;
}

const place: BondPlace = { column: 0, course: 0, across: 0, up: 0 };

/**
 * Finds the stone at a point of a wall. Each course is shifted against the next, also where the picture repeats. All
 * calls return the same record.
 */
export function bond(u: number, v: number, stones: number, courses: number): Readonly<BondPlace> {
  place.course = Math.floor(courses * v);
  const along = stones * u + fract((place.course * Math.round(courses / 2)) / courses);
  place.column = Math.floor(along) % stones;
  place.across = fract(along);
  place.up = fract(courses * v);
  return place;
}
