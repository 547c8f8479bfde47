import { BufferAttribute, type BufferGeometry, type Material, Matrix4, Mesh } from "three";
import { oncePer } from "../../../core/oncePer";
import type { Steps } from "../../../core/steps";
import { modelGeometry } from "../../files/models/modelGeometry";
import type { WorldModel } from "../../files/models/worldModel";
import { fullFormM, peopleBudget } from "../../riders/crowd/peopleBudget";
import { unmirroredLayer } from "../../shaders/mirrors";
import { lookupCatalogEntry } from "../catalog/sceneryCatalog";
import type { EggSink } from "../decor/eggSink";
import { type Copy, mergedPlaces } from "../decor/mergedPlaces";
import type { ModelShelf } from "../placement/modelShelf";
import { type PlacedPerson, placeMatrix } from "../placement/placed";
import { type Form, FormList } from "./formList";
import { type PersonColorMap, personColorApplier } from "./personColors";
import { type WeldedShape, welded } from "./weldedShape";
import { withWoollyHat } from "./woollyHat";

export interface StillPerson extends PlacedPerson {
  colours: PersonColorMap;
}

interface PersonCopy extends Copy, WeldedShape {
  person: number;
}

/** Most people who may have a full form, as each takes a tenth of a megabyte. */
const mostFull = 20;
/** Metres by which the camera has to be further away before somebody loses their full form. */
const keptM = 1;
/** Name of the chair's part in the model of somebody who sits. */
const chairPart = "plain";
const withoutChair = oncePer((model: WorldModel): WorldModel => ({
  ...model,
  parts: model.parts.filter(({ name }) => name !== chairPart),
}));

/**
 * People who stand still, drawn at once. Those at the barrier have their full form while the rider is near, unless
 * somebody who moves takes their place; all others, and all shadows, are drawn with the light ones. Shadows of further
 * rows fall among people, where nobody misses them.
 */
export class StillPeople {
  readonly #mesh: Mesh;
  readonly #full: FormList;
  readonly #light: FormList;
  readonly #shadows: FormList;
  readonly #isHere: boolean[];
  readonly #isNear: boolean[];
  readonly #fullM = fullFormM();

  private constructor(
    shape: BufferGeometry,
    material: Material,
    private readonly people: readonly StillPerson[],
    full: ReadonlyMap<number, Form>,
    light: ReadonlyMap<number, Form>,
    castsShadows: boolean,
  ) {
    const mesh = (this.#mesh = new Mesh(shape, material));
    mesh.name = "people-still";
    mesh.castShadow = castsShadows;
    mesh.receiveShadow = true;
    mesh.matrixAutoUpdate = false;
    mesh.layers.set(unmirroredLayer);
    const [fullLength, lightLength] = [full, light].map((forms) => FormList.lengthOf(forms));
    const casting = new Map([...light].filter(([person]) => castsShadows && !people[person].isBehind));
    const index = new BufferAttribute(new Uint32Array(fullLength + lightLength + FormList.lengthOf(casting)), 1);
    shape.setIndex(index);
    // Shown full forms end where shown light ones begin, so that one range of the index draws both.
    this.#full = new FormList(index, 0, full, true);
    this.#light = new FormList(index, fullLength, light);
    this.#shadows = new FormList(index, fullLength + lightLength, casting);
    this.#isHere = people.map(() => true);
    this.#isNear = people.map(() => false);
    for (const person of people.keys()) this.#refresh(person);
    mesh.onBeforeShadow = () => {
      shape.setDrawRange(this.#shadows.drawnFrom, this.#shadows.drawnCount);
    };
    mesh.onAfterShadow = () => {
      this.#draw();
    };
  }

  /**
   * Builds the mesh. With `isFine`, on strong machines, it has shadows and full forms. Pauses after each person.
   * Undefined where none of them has a model.
   */
  static *build(
    people: readonly StillPerson[],
    kit: ModelShelf & { material: Material },
    { group, owned }: Pick<EggSink, "group" | "owned">,
    isFine: boolean,
  ): Steps<StillPeople | undefined> {
    const full: PersonCopy[] = [];
    const light: PersonCopy[] = [];
    try {
      for (const [i, person] of people.entries()) {
        const place = placeMatrix(new Matrix4(), person, group.position);
        const add = (list: PersonCopy[], name: string | undefined) => {
          const shape = shapeOf(name, person, kit);
          if (shape) list.push({ ...shape, place, person: i });
          return shape !== undefined;
        };
        // Without a light form, the full one is used.
        if (!add(light, lookupCatalogEntry(person.name)?.lowName)) add(light, person.name);
        else if (isFine && full.length < mostFull && !person.isBehind && !person.clip) add(full, person.name);
        yield;
      }
      const copies = [...full, ...light];
      if (copies.length === 0) return undefined;
      let at = 0;
      const formsOf = (list: readonly PersonCopy[]) =>
        new Map(
          list.map(({ geometry, corners, person }): [number, Form] => {
            const from = at;
            at += geometry.attributes.position.count;
            return [person, { from, corners }];
          }),
        );
      const [fullForms, lightForms] = [formsOf(full), formsOf(light)];
      const shape = owned.own(yield* mergedPlaces(copies));
      yield;
      const still = new StillPeople(shape, kit.material, people, fullForms, lightForms, isFine);
      group.add(still.#mesh);
      return still;
    } finally {
      for (const { geometry } of [...full, ...light]) geometry.dispose();
    }
  }

  set isVisible(isVisible: boolean) {
    this.#mesh.visible = isVisible;
  }

  /** Shows somebody or hides them, by their place in the list. */
  show(person: number, isShown: boolean): void {
    this.#isHere[person] = isShown;
    this.#refresh(person);
  }

  /** Gives those near the camera their full form. */
  see(): void {
    for (let i = 0; i < this.people.length; i++) {
      if (!this.#full.has(i)) continue;
      const { x, y, z } = this.people[i];
      const isNear = peopleBudget.seesWithin(x, y, z, this.#fullM + (this.#isNear[i] ? keptM : 0));
      if (isNear === this.#isNear[i]) continue;
      this.#isNear[i] = isNear;
      this.#refresh(i);
    }
  }

  #refresh(person: number): void {
    const isHere = this.#isHere[person];
    const isFull = this.#isNear[person] && this.#full.has(person);
    this.#full.show(person, isHere && isFull);
    this.#light.show(person, isHere && !isFull);
    this.#shadows.show(person, isHere);
    this.#draw();
  }

  #draw(): void {
    this.#mesh.geometry.setDrawRange(this.#full.drawnFrom, this.#full.drawnCount + this.#light.drawnCount);
  }
}

function shapeOf(
  name: string | undefined,
  { name: fullName, colours, hasSeat }: StillPerson,
  shelf: ModelShelf,
): WeldedShape | undefined {
  const whole = name && shelf.model(name);
  if (!whole) return undefined;
  const own = hasSeat ? withoutChair(whole) : whole;
  const model = colours.wool === undefined ? own : withWoollyHat(own);
  return welded(
    model,
    modelGeometry(model, {
      height: lookupCatalogEntry(fullName)?.heightM,
      tint: personColorApplier(colours),
      leaf: () => false,
    }),
  );
}
