import { Color, CircleGeometry, DynamicDrawUsage, Float32BufferAttribute, type Group, InstancedMesh, MeshBasicMaterial } from "three";
import type { SightData } from "../../landscape/buildSite";
import { peopleOnCard } from "./onCard";
import { parkedBelowM } from "./peopleBudget";
import { type Person, writeStand } from "./person";

const [radiusM, heightM, darkness] = [0.42, 0.03, 0.55];

/** A disc that is dark in the middle and gone at its edge. */
const disc = peopleOnCard.keep(new CircleGeometry(radiusM, 10).rotateX(-Math.PI / 2).translate(0, heightM, 0));
disc.setAttribute("color", new Float32BufferAttribute(Array.from({ length: disc.attributes.position.count }, (_, i) => [0, 0, 0, i === 0 ? darkness : 0]).flat(), 4));
const paint = peopleOnCard.keep(new MeshBasicMaterial({
  color: new Color(1, 1, 1), vertexColors: true, transparent: true, depthWrite: false, polygonOffset: true, polygonOffsetFactor: -2, polygonOffsetUnits: -8,
}));

/** Soft dark spots below people who cast no shadow: without them, everybody would float. */
export class FootShades {
  readonly #mesh: InstancedMesh;

  constructor(private readonly people: readonly Person[], group: Group) {
    const mesh = this.#mesh = new InstancedMesh(disc, paint, people.length);
    mesh.name = "passanten-shades";
    mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    mesh.frustumCulled = mesh.matrixAutoUpdate = false;
    mesh.renderOrder = 1;
    (mesh.userData as SightData).sight = null;
    group.add(mesh);
  }

  update(): void {
    const mesh = this.#mesh;
    const { elements: origin } = mesh.matrix;
    let count = 0;
    for (const person of this.people) {
      if (person.slot < 0 || person.y < parkedBelowM) continue;
      if (count === 0) {
        origin[12] = person.x;
        origin[13] = person.y;
        origin[14] = person.z;
      }
      writeStand(mesh.instanceMatrix.array, 16 * count++, person, person.scale, origin);
    }
    mesh.count = count;
    mesh.visible = count > 0;
    mesh.matrixWorldNeedsUpdate = mesh.instanceMatrix.needsUpdate = true;
  }

  dispose(): void { this.#mesh.dispose(); }
}
