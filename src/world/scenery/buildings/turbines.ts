import { type BufferGeometry, Euler, type Group, InstancedMesh, Matrix4, Mesh, Quaternion, Vector3 } from "three";
import type { Disposer } from "../../../core/disposer";
import type { PropSpot } from "../../records";
import { floatingPlace } from "../placement/floatingPlace";
import type { BuildingKit } from "./buildingKit";

/** Adds wind turbines. Returns the function that turns their rotors. */
export function addTurbines(
  group: Group,
  owned: Disposer,
  kit: BuildingKit,
  spots: readonly PropSpot[],
  random: () => number,
): (timeS: number) => void {
  const { rest, rotor, hub } = kit.turbine();
  const size = new Vector3();
  const turn = new Quaternion();
  const angles = new Euler(0, 0, 0, "YXZ");
  const place = new Matrix4();
  const towers = many(group, owned, rest, kit, spots.length);
  const rotors = many(group, owned, rotor, kit, spots.length);
  const hubs = spots.map(({ x, y, z, rot, scale }, i) => {
    const foot = new Vector3(x, y, z).sub(group.position);
    towers.setMatrixAt(i, place.compose(foot, turn.setFromEuler(angles.set(0, rot, 0)), size.setScalar(scale)));
    return {
      at: hub.clone().multiplyScalar(scale).applyQuaternion(turn).add(foot),
      yaw: rot,
      scale,
      speed: 0.9 + 0.5 * random(),
      phase: 6 * random(),
    };
  });
  const update = (timeS: number) => {
    for (let i = 0; i < hubs.length; i++) {
      const { at, yaw, scale, speed, phase } = hubs[i];
      rotors.setMatrixAt(
        i,
        place.compose(at, turn.setFromEuler(angles.set(0, yaw, -(timeS * speed + phase))), size.setScalar(scale)),
      );
    }
    rotors.instanceMatrix.needsUpdate = true;
  };
  update(0);
  towers.computeBoundingSphere();
  rotors.computeBoundingSphere();
  return update;
}

const driftM = 6;

/** Adds boats. Returns the function that lets them drift around their moorings. */
export function addBoats(
  group: Group,
  owned: Disposer,
  kit: BuildingKit,
  spots: readonly PropSpot[],
): (timeS: number) => void {
  const boats = many(group, owned, kit.boat, kit, spots.length);
  const place = new Matrix4();
  const update = (timeS: number) => {
    for (let i = 0; i < spots.length; i++) {
      const { rot } = spots[i];
      boats.setMatrixAt(i, floatingPlace(place, spots[i], rot + 0.01 * timeS, group.position, driftM, timeS, i));
    }
    boats.instanceMatrix.needsUpdate = true;
  };
  update(0);
  boats.computeBoundingSphere();
  boats.boundingSphere!.radius += 2 * driftM;
  return update;
}

function many(
  group: Group,
  owned: Disposer,
  geometry: BufferGeometry,
  { plain }: BuildingKit,
  count: number,
): InstancedMesh {
  const mesh = owned.own(new InstancedMesh(geometry, plain, count));
  Object.assign(mesh, { castShadow: true, receiveShadow: true, matrixAutoUpdate: false } satisfies Partial<Mesh>);
  mesh.userData.sight = null;
  group.add(mesh);
  return mesh;
}
