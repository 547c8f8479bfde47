import { Facets } from "./facets";

/** What the houses of a section are made of, by material. */
export class HouseParts {
  readonly walls = new Facets("plaster");
  readonly roofs = new Facets("tiles");
  readonly trim = new Facets();
  readonly panes = new Facets();
  /** Behind these, somebody has the light on at night. */
  readonly litPanes = new Facets();
}
