import {
  Bone,
  type BufferGeometry,
  DetachedBindMode,
  type Material,
  Matrix4,
  Skeleton,
  SkinnedMesh,
  Sphere,
  Vector3,
} from "three";
import { Disposer } from "../../../core/disposer";
import type { RiderFigure } from "../../../core/settings";
import type { RiderLook } from "../looks";
import { classicBike } from "./classicBike";
import { JointedShape, type Piece } from "./jointedShape";
import { paintsOf } from "./paints";
import { riderMaterial } from "./riderMaterial";
import { roadBike } from "./roadBike";
import { fadingShadow } from "./seeThrough";
import { SharedParts } from "./sharedParts";
import type { SimpleBike } from "./simpleBike";
import { bodyMeasures, simpleBody } from "./simpleBody";
import { type BodyJoints, leansFor, type Limbs, poseSimpleBody, type SimplePose } from "./simplePose";

export const simpleBikes = { road: roadBike, classic: classicBike } satisfies Record<string, SimpleBike>;
export type SimpleBikeName = keyof typeof simpleBikes;

const sides = [-1, 1] as const;
const limbJoints = ["upperArm", "forearm", "hand", "thigh", "shank", "foot"] as const;

/** A rider of plain shapes with a bike: one mesh, whose joints move like bones. */
export class SimpleFigure {
  readonly mesh: SkinnedMesh;
  readonly #owned = new Disposer();
  readonly #bike: SimpleBike;
  readonly #leans;
  // The joints aren't in the scene but in the mesh's own space: far out in a world, numbers on the graphics card are
  // too coarse for fingers.
  readonly #joints = new Bone();
  readonly #steer: Bone;
  readonly #wheels: readonly [rear: Bone, front: Bone];
  readonly #crank: Bone;
  readonly #body: BodyJoints;

  constructor(look: RiderLook, figure: RiderFigure, hair: number, bikeName: SimpleBikeName, ghost?: Material) {
    const bike = simpleBikes[bikeName];
    this.#bike = bike;
    this.#leans = leansFor(bike.fit);
    const [frame, steer, upper] = [this.#joints, jointBelow(this.#joints, bike.steer.origin), jointBelow(this.#joints)];
    this.#steer = steer;
    this.#wheels = [
      jointBelow(frame, bike.wheelRear),
      jointBelow(steer, bike.wheelFront.clone().sub(bike.steer.origin)),
    ];
    this.#crank = jointBelow(frame, bike.fit.bb);
    const head = jointBelow(upper, bodyMeasures.neck);
    const limbs = sides.map(
      (side) => ({ side, ...Object.fromEntries(limbJoints.map((name) => [name, jointBelow(frame)])) }) as Limbs,
    );
    this.#body = { upper, head, limbs };
    const joints = [
      frame,
      steer,
      ...this.#wheels,
      this.#crank,
      upper,
      head,
      ...limbs.flatMap((limb) => limbJoints.map((name) => limb[name] as Bone)),
    ];

    const geometry = geometries.use([figure, bikeName, hair, ...Object.values(look)].join(), () =>
      shapeOf(figure, bikeName).painted(paintsOf(look, hair)),
    );
    this.#owned.own(geometry);
    this.mesh = new SkinnedMesh(geometry.part, ghost ?? this.#owned.own(materials.use("rider", riderMaterial)).part);
    this.mesh.bindMode = DetachedBindMode;
    this.mesh.bind(
      this.#owned.own(
        new Skeleton(
          joints,
          joints.map(() => new Matrix4()),
        ),
      ),
      new Matrix4(),
    );
    this.mesh.boundingSphere = new Sphere(new Vector3(0, 0.85, 0), 1.2);
    this.mesh.castShadow = this.mesh.receiveShadow = !ghost;
    if (ghost) this.mesh.renderOrder = 5;
    // With the depth material that other shadows share, three.js would look for another shader before and after the
    // riders, in every frame.
    else this.mesh.customDepthMaterial = this.#owned.own(materials.use("shadow", fadingShadow)).part;
  }

  get wheelRadius(): number {
    return this.#bike.wheelRadius;
  }

  pose(pose: SimplePose): void {
    const [rear, front] = this.#wheels;
    rear.rotation.x = pose.wheelRad;
    front.rotation.x = pose.wheelRad;
    this.#crank.rotation.x = pose.crankRad;
    this.#steer.quaternion.setFromAxisAngle(this.#bike.steer.dir, pose.steerRad);
    poseSimpleBody(this.#body, this.#bike, this.#steer.quaternion, this.#leans, pose);
    this.#joints.updateMatrixWorld();
  }

  dispose(): void {
    this.#owned.dispose();
  }
}

function jointBelow(parent: Bone, at?: Vector3): Bone {
  const joint = new Bone();
  if (at) joint.position.copy(at);
  parent.add(joint);
  return joint;
}

const geometries = new SharedParts<BufferGeometry>();
const materials = new SharedParts<Material>();
const shapes = new Map<string, JointedShape>();

/** Builds all pieces of a figure in the order of its joints, once for each body and bike. */
function shapeOf(figure: RiderFigure, bikeName: SimpleBikeName): JointedShape {
  const key = `${figure} ${bikeName}`;
  const known = shapes.get(key);
  if (known) return known;
  const { frame, steer, wheelRear, wheelFront, crank } = simpleBikes[bikeName].pieces();
  const { upper, head, ...limbs } = simpleBody(figure);
  const copies = (pieces: readonly Piece[]) => pieces.map((piece) => ({ ...piece, geometry: piece.geometry.clone() }));
  const shape = new JointedShape([
    frame,
    steer,
    wheelRear,
    wheelFront,
    crank,
    upper,
    head,
    ...sides.flatMap((side) => limbJoints.map((name) => (side < 0 ? copies(limbs[name]) : limbs[name]))),
  ]);
  shapes.set(key, shape);
  return shape;
}
