import {
  BoxGeometry,
  type BufferGeometry,
  type Camera,
  type InstancedMesh,
  type PerspectiveCamera,
  Vector3,
} from "three";
import { surfaceKinds } from "../../../files/models/surfaceKinds";
import type { Point } from "../../../mesh/polygons";
import { seededRandom } from "../../../space/random";
import type { EggContext, EggSpot } from "../egg";
import {
  addStill,
  composeMatrix,
  type EggFrame,
  inSection,
  localFrame,
  paintGeometry,
  rodBetween,
  wrapAngle,
} from "../eggShapes";
import { withSurface } from "./withSurface";

const count = 7;
const middle = 3;
const noticeM = 110;
const longestStepS = 0.1;
const posts = 11;
const fenceM = 14.2;
const postsApartM = (2 * fenceM) / (posts - 1);
const wood = 0x7a5a3a;

/** Where it stands in its section, and how fast it turns. */
interface Cow {
  x: number;
  y: number;
  z: number;
  scale: number;
  heading: number;
  restHeading: number;
  lagS: number;
}

/** Seven in a row behind a fence. They turn towards whoever rides past, the middle one last. */
export function buildEggCows(spot: EggSpot, context: EggContext): void {
  const { kit, sink } = context;
  const shape = kit.geometry("cow");
  if (!shape) return;
  const frame = localFrame(spot.x, 0, spot.z, spot.yaw);
  const cows = herd(spot, frame, context);
  const mesh = sink.owned.own(kit.many(shape, count));
  mesh.name = "egg-cows";
  mesh.castShadow = mesh.receiveShadow = true;
  writeCows(mesh, cows);
  mesh.computeBoundingSphere();
  mesh.boundingSphere!.radius += 3;
  sink.group.add(mesh);
  addStill(context, fence(frame, context), frame);

  const eye = new Vector3();
  const lowest = Math.min(...cows.map(({ y }) => y));
  let nowS = 0;
  let turnedS = 0;
  sink.animators.push((timeS) => {
    nowS = timeS;
  });
  // Only while it is drawn does the mesh learn which camera looks at it.
  mesh.onBeforeRender = (_renderer, _scene, camera: Camera) => {
    if (!(camera as Partial<PerspectiveCamera>).isPerspectiveCamera) return;
    mesh.worldToLocal(eye.setFromMatrixPosition(camera.matrixWorld));
    // A mirror's camera looks up from below the water.
    if (eye.y < lowest - 1) return;
    const stepS = Math.min(longestStepS, Math.max(0, nowS - turnedS));
    turnedS = nowS;
    if (turnCows(cows, eye, stepS)) writeCows(mesh, cows);
  };
}

function herd({ x, z, yaw }: EggSpot, frame: EggFrame, context: EggContext): Cow[] {
  const random = seededRandom(Math.round(7 * x + 3 * z));
  return Array.from({ length: count }, (_, n) => {
    const [cowX, cowZ] = frame.world((n - middle) * 3.4 + 1.4 * (random() - 0.5), 4 * (random() - 0.5));
    const heading = yaw + Math.PI / 2 + 2.6 * (random() - 0.5);
    const lagS = n === middle ? 4.5 : 0.5 + 1.2 * random();
    const { x: atX, y, z: atZ } = inSection(context, cowX, context.placer.groundAt(cowX, cowZ) - 0.05, cowZ);
    return { x: atX, y, z: atZ, scale: 0.9 + 0.2 * random(), heading, restHeading: heading, lagS };
  });
}

/** Returns whether at least one of them moved. */
function turnCows(cows: readonly Cow[], eye: Readonly<Vector3>, stepS: number): boolean {
  let hasTurned = false;
  for (let i = 0; i < cows.length; i++) {
    const cow = cows[i];
    const dx = eye.x - cow.x;
    const dz = eye.z - cow.z;
    const away = wrapAngle(
      (dx * dx + dz * dz < noticeM * noticeM ? Math.atan2(dx, dz) : cow.restHeading) - cow.heading,
    );
    if (stepS === 0 || Math.abs(away) < 0.001) continue;
    cow.heading += away * (1 - Math.exp(-stepS / cow.lagS));
    hasTurned = true;
  }
  return hasTurned;
}

function writeCows({ instanceMatrix }: InstancedMesh, cows: readonly Cow[]): void {
  const { array } = instanceMatrix;
  for (let i = 0; i < cows.length; i++) {
    const { x, y, z, scale, heading } = cows[i];
    const at = 16 * i;
    const sin = scale * Math.sin(heading);
    const cos = scale * Math.cos(heading);
    array[at] = array[at + 10] = cos;
    array[at + 2] = -sin;
    array[at + 8] = sin;
    array[at + 5] = scale;
    array[at + 12] = x;
    array[at + 13] = y;
    array[at + 14] = z;
    array[at + 15] = 1;
  }
  instanceMatrix.needsUpdate = true;
}

function fence({ world }: EggFrame, { placer }: EggContext): BufferGeometry[] {
  const footAt = (k: number, ahead: number): Point => {
    const right = postsApartM * k - fenceM;
    return [right, placer.groundAt(...world(right, ahead)), ahead];
  };
  const parts = Array.from({ length: posts }, (_, k) => {
    const [x, y, z] = footAt(k, 5);
    return paintGeometry(new BoxGeometry(0.14, 1.3, 0.14), wood, composeMatrix(x, y + 0.55, z));
  });
  for (let k = 1; k < posts; k++) {
    const [fromX, fromY, z] = footAt(k - 1, 5.08);
    const [toX, toY] = footAt(k, 5.08);
    for (const aboveM of [0.55, 1.05])
      parts.push(rodBetween([fromX, fromY + aboveM, z], [toX, toY + aboveM, z], 0.05, wood));
  }
  return parts.map((part) => withSurface(part, surfaceKinds.holz));
}
