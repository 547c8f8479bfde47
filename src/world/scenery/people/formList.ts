import type { BufferAttribute } from "three";

/**
 * One person's shape in a shared list of vertices: where it begins, and which vertices its triangles use, counted from
 * there.
 */
export interface Form {
  from: number;
  corners: ArrayLike<number>;
}

/**
 * Full or light forms of many people, as triangles in the index of one shared geometry. Each person can be shown or
 * hidden. Those who are shown lie beside each other: at the front of the list or, with `isAtEnd`, at its end.
 */
export class FormList {
  /** Length of the whole list in the index, hidden people included. */
  readonly length: number;
  readonly #most: number;
  /** The person whose form lies at each place, and the place of each person. */
  readonly #order: number[];
  readonly #places = new Map<number, number>();
  #shown = 0;

  /** `forms` are the corners of each person. Nobody is shown yet. */
  constructor(
    private readonly index: BufferAttribute,
    private readonly from: number,
    private readonly forms: ReadonlyMap<number, Form>,
    private readonly isAtEnd = false,
  ) {
    this.#most = mostCorners(forms);
    this.#order = [...forms.keys()];
    this.#order.forEach((person, place) => this.#places.set(person, place));
    this.length = forms.size * this.#most;
  }

  /** Length that a list of these forms has in the index. */
  static lengthOf(forms: ReadonlyMap<number, Form>): number {
    return forms.size * mostCorners(forms);
  }

  get drawnFrom(): number {
    return this.from + (this.isAtEnd ? this.length - this.drawnCount : 0);
  }
  get drawnCount(): number {
    return this.#shown * this.#most;
  }

  has(person: number): boolean {
    return this.forms.has(person);
  }

  show(person: number, isShown: boolean): void {
    const place = this.#places.get(person);
    if (place === undefined || place < this.#shown === isShown) return;
    // Swaps places with whoever is at the border of the shown ones.
    const border = isShown ? this.#shown++ : --this.#shown;
    this.#put(this.#order[border], place);
    this.#put(person, border);
  }

  #put(person: number, place: number): void {
    const {
      index,
      index: { array },
    } = this;
    const most = this.#most;
    const { from, corners } = this.forms.get(person)!;
    const at = this.from + (this.isAtEnd ? this.length - (place + 1) * most : place * most);
    // Triangles without area fill the rest.
    for (let i = 0; i < most; i++) array[at + i] = i < corners.length ? from + corners[i] : from;
    index.addUpdateRange(at, most);
    index.needsUpdate = true;
    this.#order[place] = person;
    this.#places.set(person, place);
  }
}

function mostCorners(forms: ReadonlyMap<number, Form>): number {
  return Math.max(0, ...[...forms.values()].map(({ corners }) => corners.length));
}
