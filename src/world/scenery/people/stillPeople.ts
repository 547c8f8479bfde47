import { BufferAttribute, type BufferGeometry, type Material, Matrix4, Mesh } from "three";
import type { Steps } from "../../../core/steps";
import { modelGeometry } from "../../files/models/modelGeometry";
import { lookupCatalogEntry } from "../catalog/sceneryCatalog";
import type { EggSink } from "../decor/eggSink";
import { type Copy, mergedPlaces } from "../decor/mergedPlaces";
import type { ModelShelf } from "../placement/modelShelf";
import { type PlacedPerson, placeMatrix } from "../placement/placed";
import { type PersonColorMap, personColorApplier } from "./personColors";

export interface StillPerson extends PlacedPerson { colours: PersonColorMap }

interface PersonCopy extends Copy { person: number }

/** Where somebody begins and ends in a list of corners. */
type Range = readonly [from: number, to: number];

/**
 * People who stand still, drawn at once. Those at the barrier have their full form, unless somebody who moves takes their place near by; all others, and
 * all shadows, are drawn with the light ones.
 */
export class StillPeople {
  readonly #mesh: Mesh;

  private constructor(shape: BufferGeometry, material: Material, private readonly ranges: readonly (Range | undefined)[], seen: Range, shadow: Range, castsShadows: boolean) {
    const mesh = this.#mesh = new Mesh(shape, material);
    mesh.name = "people-still";
    mesh.castShadow = castsShadows;
    mesh.receiveShadow = true;
    mesh.matrixAutoUpdate = false;
    const draw = ([from, to]: Range) => { shape.setDrawRange(from, to - from); };
    draw(seen);
    mesh.onBeforeShadow = () => { draw(shadow); };
    mesh.onAfterShadow = () => { draw(seen); };
  }

  /** Pauses after each person. Undefined where none of them has a model. */
  static *build(people: readonly StillPerson[], kit: ModelShelf & { material: Material }, { group, owned }: Pick<EggSink, "group" | "owned">, castsShadows: boolean): Steps<StillPeople | undefined> {
    const full: PersonCopy[] = [];
    const light: PersonCopy[] = [];
    const shadows: PersonCopy[] = [];
    try {
      for (const [i, person] of people.entries()) {
        const place = placeMatrix(new Matrix4(), person, group.position);
        const add = (list: PersonCopy[], name: string | undefined) => {
          const geometry = shapeOf(name, person, kit);
          if (geometry) list.push({ geometry, place, person: i });
          return geometry !== undefined;
        };
        const lowName = lookupCatalogEntry(person.name)?.lowName;
        const isFull = !person.isBehind && !person.clip && add(full, person.name);
        if (isFull && castsShadows) add(shadows, lowName);
        // Whatever form there is will do.
        if (!isFull && !add(light, lowName)) add(light, person.name);
        yield;
      }
      const copies = [...full, ...light, ...shadows];
      if (copies.length === 0) return undefined;
      const count = cornersOf(copies);
      const ranges: Range[] = [];
      let at = cornersOf(full);
      for (const copy of light) ranges[copy.person] = [at, at += cornersOf([copy])];
      const shape = owned.own(yield* mergedPlaces(copies));
      yield;
      const corners = new Uint32Array(count);
      for (let i = 0; i < count; i++) corners[i] = i;
      shape.setIndex(new BufferAttribute(corners, 1));
      const still = new StillPeople(shape, kit.material, ranges, [0, at], [cornersOf(full), count], castsShadows);
      group.add(still.#mesh);
      return still;
    } finally {
      for (const { geometry } of [...full, ...light, ...shadows]) geometry.dispose();
    }
  }

  set isVisible(isVisible: boolean) { this.#mesh.visible = isVisible; }

  /** Shows somebody or hides them, by their place in the list. Whoever stands at the barrier and never moves is always there. */
  show(person: number, isShown: boolean): void {
    const range = this.ranges.at(person);
    const index = this.#mesh.geometry.index!;
    if (!range) return;
    const [from, to] = range;
    // Triangles without a size aren't drawn.
    for (let i = from; i < to; i++) index.array[i] = isShown ? i : from;
    index.addUpdateRange(from, to - from);
    index.needsUpdate = true;
  }
}

function cornersOf(copies: readonly Copy[]): number {
  return copies.reduce((sum, { geometry }) => sum + geometry.attributes.position.count, 0);
}

function shapeOf(name: string | undefined, { name: fullName, colours }: StillPerson, shelf: ModelShelf): BufferGeometry | undefined {
  const model = name && shelf.model(name);
  return model ? modelGeometry(model, { height: lookupCatalogEntry(fullName)?.heightM, tint: personColorApplier(colours), leaf: () => false }) : undefined;
}
