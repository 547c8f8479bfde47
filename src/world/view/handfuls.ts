import { type Material, type Mesh, Object3D } from "three";

const thingsAtOnce = 16;

export const materialsOf = (object: Object3D): Material[] => {
  const { material } = object as Partial<Mesh>;
  return material === undefined ? [] : Array.isArray(material) ? material : [material];
};

/** A few things of a scene, as a root for preparing shaders: for that, a renderer only walks through them. */
class Handful extends Object3D {
  readonly #things: readonly Object3D[];

  constructor(things: readonly Object3D[]) {
    super();
    this.#things = things;
  }

  override traverse(visit: (thing: Object3D) => void): void {
    this.#things.forEach(visit);
  }

  /** Empty, since renderers look for lights in this way, and those of the scene shine already. */
  override traverseVisible(): void {}
}

/** All that is drawn in a scene, in parts whose shaders are prepared within a few milliseconds. */
export function handfuls(scene: Object3D): Object3D[] {
  const things: Object3D[] = [];
  scene.traverse((object) => {
    if (materialsOf(object).length > 0) things.push(object);
  });
  return Array.from(
    { length: Math.ceil(things.length / thingsAtOnce) },
    (_, i) => new Handful(things.slice(thingsAtOnce * i, thingsAtOnce * (i + 1))),
  );
}
