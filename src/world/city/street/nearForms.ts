import {
  type BufferGeometry,
  Color,
  Group,
  InstancedMesh,
  type Material,
  Matrix4,
  type PerspectiveCamera,
} from "three";
import { Disposer } from "../../../core/disposer";
import type { Point } from "../../mesh/polygons";
import { type InstancePlacement, placementMatrix } from "../placements";

/** A fine form for things that have a plain one from afar. */
export interface NearForm {
  geometry: BufferGeometry;
  material: Material;
  nearM: number;
  most: number;
  castShadow: boolean;
  shadow?: Material;
}

/** Things in their plain form: instances of a mesh, in the order of their places. */
interface PlainThings {
  form: InstancedMesh;
  nearM: number;
  mesh: InstancedMesh;
  places: readonly InstancePlacement[];
  centre: Point;
  isShown: () => boolean;
  hidden: Uint8Array;
}

const everyS = 0.2;
/** How much further away things keep their fine form once they have it, so that they don't change back and forth. */
const keptM = 3;
const matrix = new Matrix4();
const colour = new Color();

/** Shows things near the camera in their fine form, and hides the plain one meanwhile. */
export class NearForms<Name extends string> {
  readonly group = Object.assign(new Group(), { name: "city-nah" });
  readonly #owned = new Disposer();
  readonly #forms = new Map<Name, { mesh: InstancedMesh; nearM: number }>();
  readonly #things = new Set<PlainThings>();
  #lastS = -Infinity;

  constructor(forms: Readonly<Partial<Record<Name, NearForm>>>) {
    for (const [name, { geometry, material, nearM, most, castShadow, shadow }] of Object.entries(forms) as [
      Name,
      NearForm,
    ][]) {
      const mesh = Object.assign(this.#owned.own(new InstancedMesh(geometry, material, most)), {
        name: `city-nah-${name}`,
        castShadow,
        receiveShadow: true,
        frustumCulled: false,
      });
      if (shadow) mesh.customDepthMaterial = shadow;
      mesh.setColorAt(0, colour);
      mesh.count = 0;
      mesh.userData.sight = null;
      this.group.add(mesh);
      this.#forms.set(name, { mesh, nearM });
    }
  }

  /** Adds things, and returns a function that takes them out again. Things without a fine form stay as they are. */
  add(
    name: Name,
    mesh: InstancedMesh,
    places: readonly InstancePlacement[],
    centre: Point,
    isShown: () => boolean,
  ): () => void {
    const form = this.#forms.get(name);
    if (!form || places.length === 0) return () => {};
    const things: PlainThings = {
      form: form.mesh,
      nearM: form.nearM,
      mesh,
      places,
      centre,
      isShown,
      hidden: new Uint8Array(places.length),
    };
    this.#things.add(things);
    this.#lastS = -Infinity;
    return () => {
      this.#things.delete(things);
    };
  }

  update(timeS: number, { position }: PerspectiveCamera): void {
    if (Math.abs(timeS - this.#lastS) < everyS) return;
    this.#lastS = timeS;
    for (const { mesh } of this.#forms.values()) mesh.count = 0;
    for (const things of this.#things) if (things.isShown()) this.#look(things, position.x, position.z);
    for (const { mesh } of this.#forms.values()) {
      mesh.visible = mesh.count > 0;
      mesh.instanceMatrix.needsUpdate = true;
      mesh.instanceColor!.needsUpdate = true;
    }
  }

  dispose(): void {
    this.#owned.dispose();
  }

  #look({ form, nearM, mesh, places, centre, hidden }: PlainThings, x: number, z: number): void {
    const most = form.instanceMatrix.count;
    for (let i = 0; i < places.length; i++) {
      const place = places[i];
      const reachM = nearM + (hidden[i] ? keptM : 0);
      const dx = place.x - x;
      const dz = place.z - z;
      const isNear = dx * dx + dz * dz < reachM * reachM && form.count < most;
      if (isNear) {
        form.setMatrixAt(form.count, placementMatrix(matrix, place));
        mesh.getColorAt(i, colour);
        form.setColorAt(form.count++, colour);
      }
      if (isNear === (hidden[i] === 1)) continue;
      hidden[i] = isNear ? 1 : 0;
      mesh.setMatrixAt(i, isNear ? matrix.makeScale(0, 0, 0) : placementMatrix(matrix, place, centre));
      mesh.instanceMatrix.needsUpdate = true;
    }
  }
}
