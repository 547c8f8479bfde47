import {
  Color,
  DynamicDrawUsage,
  Float32BufferAttribute,
  type Group,
  InstancedMesh,
  MeshBasicMaterial,
  RingGeometry,
} from "three";
import type { SightData } from "../../landscape/buildSite";
import { peopleOnCard } from "./onCard";
import { parkedBelowM } from "./peopleBudget";
import { type Person, writeStand } from "./person";

const [radiusM, heightM, corners] = [0.58, 0.03, 12];
/** How dark a shade is in its middle, half way out and at its edge. */
const darkness = [0.6, 0.45, 0];

const disc = peopleOnCard.keep(
  new RingGeometry(0, radiusM, corners, darkness.length - 1).rotateX(-Math.PI / 2).translate(0, heightM, 0),
);
disc.setAttribute(
  "color",
  new Float32BufferAttribute(
    darkness.flatMap((dark) => Array.from({ length: corners + 1 }, () => [0, 0, 0, dark])).flat(),
    4,
  ),
);
const paintOf = (opacity: number) =>
  peopleOnCard.keep(
    new MeshBasicMaterial({
      color: new Color(1, 1, 1),
      opacity,
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      polygonOffset: true,
      polygonOffsetFactor: -2,
      polygonOffsetUnits: -8,
    }),
  );
const paint = paintOf(1);
/**
 * Darker paint for machines that draw all shadows. They blend light and not the colours of a screen, which makes the
 * same spot look fainter.
 */
const litPaint = paintOf(1.15);

/** Something that stands still, and how far its shade reaches. */
export interface StandingShade {
  x: number;
  y: number;
  z: number;
  radiusM: number;
}

/** Metres that shades of standing things lie above their foot: a wide disc has to lie above uneven paving. */
const liftM = 0.05;
/** Most standing things that get a shade: the first ones in the list. */
const mostStanding = 120;

/**
 * Soft dark spots below people: without them, everybody would float who casts no shadow or stands in one. `standing`
 * may change at any time.
 */
export class FootShades {
  readonly #mesh: InstancedMesh;

  constructor(
    private readonly people: readonly Person[],
    group: Group,
    private readonly standing: readonly StandingShade[] = [],
    isLit = false,
  ) {
    const mesh = (this.#mesh = new InstancedMesh(disc, isLit ? litPaint : paint, people.length + mostStanding));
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
    const { array } = mesh.instanceMatrix;
    let count = 0;
    for (const person of this.people) {
      if (person.slot < 0 || person.y < parkedBelowM) continue;
      if (count === 0) {
        origin[12] = person.x;
        origin[13] = person.y;
        origin[14] = person.z;
      }
      writeStand(array, 16 * count++, person, person.scale, origin);
    }
    for (let i = 0; i < Math.min(mostStanding, this.standing.length); i++) {
      const { x, y, z, radiusM: reachM } = this.standing[i];
      if (count === 0) {
        origin[12] = x;
        origin[13] = y;
        origin[14] = z;
      }
      const at = 16 * count++;
      array.fill(0, at, at + 15);
      array[at] = array[at + 10] = reachM / radiusM;
      array[at + 5] = array[at + 15] = 1;
      array[at + 12] = x - origin[12];
      array[at + 13] = y + liftM - origin[13];
      array[at + 14] = z - origin[14];
    }
    mesh.count = count;
    mesh.visible = count > 0;
    mesh.matrixWorldNeedsUpdate = mesh.instanceMatrix.needsUpdate = true;
  }

  dispose(): void {
    this.#mesh.dispose();
  }
}
