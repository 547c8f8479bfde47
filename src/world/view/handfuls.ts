import { type Material, type Mesh, Object3D } from "three";

const thingsAtOnce = 16;

export const materialsOf = (object: Object3D): Material[] => {
  const { material } = object as Partial<Mesh>;
  return material === undefined ? [] : Array.isArray(material) ? material : [material];
};

/** Some things of a scene, for a renderer that only walks through them. */
class Handful extends Object3D {
  readonly #things: readonly Object3D[];

  constructor(things: readonly Object3D[]) {
    super();
    this.#things = things;
  }

  override traverse(visit: (thing: Object3D) => void): void {
    this.#things.forEach(visit);
  }

  /** Renderers look for lights so. Those here shine in the scene already. */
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
