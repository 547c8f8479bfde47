import { Box3, type BufferGeometry, type Camera, type Group, LOD, type Material, Mesh, Object3D, Vector3 } from "three";
import type { SightData } from "../../../landscape/buildSite";
import { disposeGeometries } from "../../../mesh/disposeGeometries";
import { landDrop } from "../../../terrain/tiles/landEnd";
import type { PlacedLandmark } from "../siting/placedLandmark";

/** Metres from the camera: nearer than these, the high model is built or shown. */
export const landmarkHighBuildM = 750;
const landmarkHighShowM = 330;
/** Metres from the camera beyond which the high model is freed. */
export const landmarkHighDropM = 1500;
const landmarkFarM = 2300;

const largeM = 25;
const smallestZoom = 0.01;

/** What a model's `userData` holds if parts of it move. */
interface Moving {
  tick?: (timeS: number) => void;
}

/** Metres from a landmark's place to the nearest road, and down to the water near it. */
interface LandAround {
  roadM: number;
  waterM: number;
}

/** A landmark with its simple model, and near the camera with a detailed one. */
export class LandmarkLod extends LOD {
  high: Group | undefined;
  /** Metres from the camera at the last call of `see`, divided by its zoom. */
  awayM = Infinity;
  /** Metres from the camera beyond which nothing is drawn. */
  readonly far: number;

  constructor(
    readonly placement: PlacedLandmark,
    readonly low: Group,
    private readonly around: LandAround,
  ) {
    super();
    const { kind, x, y, z, yaw } = placement;
    this.name = `wahrzeichen-${kind}`;
    const sizeM = Math.max(...new Box3().setFromObject(low).getSize(new Vector3()).toArray());
    this.far = sizeM > largeM ? landmarkFarM : Math.min(landmarkFarM, 600 + 60 * Math.max(0, sizeM));
    this.addLevel(low, 0);
    this.addLevel(new Object3D(), this.far);
    this.position.set(x, y, z);
    this.rotation.y = yaw;
    this.updateMatrix();
    this.updateMatrixWorld(true);
    this.matrixAutoUpdate = false;
    // Whichever model is drawn, the camera tells by the simple one whether the landmark hides the rider.
    (this.userData as SightData).sight = solidShape(low);
  }

  /**
   * Updates `awayM`; a long lens brings the landmark nearer. Returned instead, the distances of all landmarks would
   * leave garbage in each frame.
   */
  see(camera: Camera & { zoom?: number }): void {
    const { placement } = this;
    const x = camera.position.x - placement.x;
    const y = camera.position.y - placement.y;
    const z = camera.position.z - placement.z;
    this.awayM = Math.sqrt(x * x + y * y + z * z) / Math.max(smallestZoom, camera.zoom ?? 1);
  }

  /** Lowers the landmark with its hill where the land ends, or it would hang in the sky. */
  standOnLand(eye: Vector3): void {
    if (this.awayM >= this.far) return;
    const { placement, position, around } = this;
    const dropM = landDrop(placement, eye, around.roadM, around.waterM);
    this.visible = dropM < Infinity;
    if (!this.visible || Math.abs(placement.y - dropM - position.y) < 0.05) return;
    position.y = placement.y - dropM;
    this.updateMatrix();
    this.updateMatrixWorld(true);
  }

  addHigh(high: Group): void {
    this.high = high;
    // Levels are kept in the order of their distances: the high model comes first.
    this.levels[0].distance = landmarkHighShowM;
    this.addLevel(high, 0);
    high.visible = false;
    high.updateMatrixWorld(true);
  }

  removeHigh(): void {
    if (!this.high) return;
    this.levels.shift();
    this.levels[0].distance = 0;
    this.remove(this.high);
    disposeGeometries(this.high);
    this.high = undefined;
  }

  /** Moves the parts of the model that is shown. */
  move(timeS: number): void {
    if (this.awayM >= this.far) return;
    const { userData } = this.high && this.awayM < landmarkHighShowM ? this.high : this.low;
    (userData as Moving).tick?.(timeS);
  }

  override dispose(): void {
    this.removeHigh();
    disposeGeometries(this.low);
  }
}

/** Geometry of the model's largest solid mesh, which has to lie where the model does. */
function solidShape(model: Group): BufferGeometry | null {
  const solid = model.children.filter(
    (part): part is Mesh<BufferGeometry, Material> => part instanceof Mesh && !(part.material as Material).transparent,
  );
  const largest = solid
    .toSorted((one, other) => other.geometry.attributes.position.count - one.geometry.attributes.position.count)
    .at(0);
  return largest?.geometry ?? null;
}
