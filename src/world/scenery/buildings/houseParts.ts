import { Facets } from "./facets";

/** What the houses of a section are made of, by material. */
export class HouseParts {
  readonly walls = new Facets(3);
  readonly roofs = new Facets(2);
  readonly trim = new Facets(0);
  readonly panes = new Facets(0);
  /** Behind these, somebody has the light on at night. */
  readonly litPanes = new Facets(0);
}
