import {
  BoxGeometry,
  DynamicDrawUsage,
  Euler,
  Group,
  IcosahedronGeometry,
  InstancedMesh,
  Matrix4,
  MeshStandardMaterial,
  Quaternion,
  TorusGeometry,
  Vector3,
  type BufferGeometry,
} from "three";
import { mergeGeometries } from "three/addons/utils/BufferGeometryUtils.js";
import { Disposer } from "../../core/disposer";
import type { Pickup, RoutePath, RoutePoint } from "../records";

const radiusM = 5.4;
const most = 8;
const mostTaken = 4;
const flipS = 0.6;
const holdS = 0.35;
const shrinkS = 0.35;

const up = new Vector3(0, 1, 0);
const matrix = new Matrix4();
const turn = new Quaternion();
const place = new Vector3();
const scale = new Vector3();
const spin = new Euler();

function archGeometry(): BufferGeometry {
  const foot = (side: number) => new BoxGeometry(0.75, 0.4, 0.75).translate(5.1 * side, 0.2, 0);
  const parts = [
    new TorusGeometry(radiusM, 0.24, 10, 40, Math.PI),
    new TorusGeometry(4.8, 0.08, 6, 40, Math.PI),
    foot(-1),
    foot(1),
  ];
  const arch = mergeGeometries(parts);
  for (const part of parts) part.dispose();
  return arch;
}

function show(mesh: InstancedMesh, count: number): void {
  mesh.count = count;
  if (count > 0) mesh.instanceMatrix.needsUpdate = true;
}

/**
 * Arches over the road to ride through, and small floating rings that give a boost. An arch that was taken turns to
 * gold and goes.
 */
export class PickupRings {
  readonly group = new Group();
  readonly #owned = new Disposer();
  readonly #rings: InstancedMesh;
  readonly #taken: InstancedMesh;
  readonly #boosts: InstancedMesh;
  readonly #cores: InstancedMesh;
  readonly #point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

  constructor(private readonly route: RoutePath) {
    const arch = this.#owned.own(archGeometry());
    this.#rings = this.#mesh(
      arch,
      { color: 0x2de0c8, emissive: 0x2de0c8, emissiveIntensity: 1.7, roughness: 0.3, metalness: 0.2 },
      most,
    );
    this.#taken = this.#mesh(
      arch,
      { color: 0xffd23a, emissive: 0xffb81e, emissiveIntensity: 2.4, roughness: 0.25, metalness: 0.4 },
      mostTaken,
    );
    this.#boosts = this.#mesh(
      this.#owned.own(new TorusGeometry(0.95, 0.11, 10, 32)),
      { color: 0xffa23a, emissive: 0xff8a1e, emissiveIntensity: 2.2, roughness: 0.3, metalness: 0.3 },
      most,
    );
    this.#cores = this.#mesh(
      this.#owned.own(new IcosahedronGeometry(0.34)),
      { color: 0xffffff, emissive: 0xffd28a, emissiveIntensity: 2.5, roughness: 0.2 },
      most,
    );
  }

  /** `distM` counts over all laps, like the places of the pickups; null hides them, as on a side road. */
  update(pickups: readonly Pickup[], cursor: number, distM: number | null, time: number, reachM: number): void {
    let standing = 0;
    let flipping = 0;
    let floating = 0;
    if (distM !== null) {
      let i = Math.max(0, cursor - 3);
      while (i > 0 && pickups[i - 1].distM > distM - 40) i--;
      for (; i < pickups.length && pickups[i].distM <= distM + reachM; i++) {
        const pickup = pickups[i];
        if (pickup.kind === "boost") {
          if (!pickup.taken && pickup.distM >= distM - 6 && floating < most) this.#float(floating++, pickup, time);
        } else if (pickup.taken) {
          const ageS = time - (pickup.takenAt ?? Infinity);
          if (flipping < mostTaken && ageS >= 0 && ageS <= flipS + holdS + shrinkS)
            this.#flip(flipping++, pickup, ageS);
        } else if (pickup.distM >= distM - 6 && standing < most) {
          this.#put(this.#rings, standing++, pickup, 0, 0, 1 + 0.012 * Math.sin(3 * time + pickup.id));
        }
      }
    }
    show(this.#rings, standing);
    show(this.#taken, flipping);
    show(this.#boosts, floating);
    show(this.#cores, floating);
  }

  dispose(): void {
    this.#owned.dispose();
  }

  #mesh(
    arch: BufferGeometry,
    look: ConstructorParameters<typeof MeshStandardMaterial>[0],
    capacity: number,
  ): InstancedMesh {
    const mesh = this.#owned.own(new InstancedMesh(arch, this.#owned.own(new MeshStandardMaterial(look)), capacity));
    mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    mesh.frustumCulled = false;
    mesh.count = 0;
    this.group.add(mesh);
    return mesh;
  }

  #flip(i: number, pickup: Pickup, ageS: number): void {
    const progress = Math.min(1, ageS / flipS);
    const swing = Math.sin(Math.PI * progress);
    const shrink = Math.max(0, (ageS - flipS - holdS) / shrinkS);
    this.#put(
      this.#taken,
      i,
      pickup,
      0.8 * progress,
      Math.PI * (1 - (1 - progress) ** 3 + 0.12 * swing),
      (1 + 0.08 * swing) * (1 - shrink ** 2),
    );
  }

  #float(i: number, pickup: Pickup, time: number): void {
    const liftM = 1.25 + 0.07 * Math.sin(2.2 * time + pickup.id);
    this.#put(this.#boosts, i, pickup, liftM, 0.35 * Math.sin(1.3 * time + pickup.id), 1);
    // `place` and `scale` are still those of the ring around it.
    turn.setFromEuler(spin.set(1.5 * time, 2.1 * time, 0));
    this.#cores.setMatrixAt(i, matrix.compose(place, turn, scale));
  }

  #put(mesh: InstancedMesh, i: number, { distM, latM }: Pickup, liftM: number, yaw: number, size: number): void {
    const { x, z, dirX, dirZ, alt } = this.route.pointAt(distM, this.#point);
    place.set(x - dirZ * latM, alt + liftM, z + dirX * latM);
    turn.setFromAxisAngle(up, Math.atan2(dirX, dirZ) + yaw);
    mesh.setMatrixAt(i, matrix.compose(place, turn, scale.setScalar(Math.max(1e-4, size))));
  }
}
