import { Bone, DetachedBindMode, type BufferGeometry, type Material, Matrix4, Skeleton, SkinnedMesh, Sphere, Vector3 } from "three";
import { Disposer } from "../../../core/disposer";
import type { RiderLook } from "../looks";
import type { RiderFigure } from "../namePicks";
import { resetBikeFit } from "./bikeFit";
import { classicBike, classicPoints } from "./classicBike";
import { JointedShape, type Piece } from "./jointedShape";
import { paintsOf } from "./paints";
import { riderMaterial } from "./riderMaterial";
import { SharedParts } from "./sharedParts";
import { bodyPoints, simpleBody } from "./simpleBody";
import { type BodyJoints, type Limbs, poseSimpleBody, type SimplePose } from "./simplePose";

const sides = [-1, 1] as const;
const limbJoints = ["upperArm", "forearm", "hand", "thigh", "shank", "foot"] as const;

/** A rider of plain shapes on the classic bike: one mesh, whose joints move like bones. */
export class SimpleFigure {
  readonly mesh: SkinnedMesh;
  readonly #owned = new Disposer();
  readonly #fit = resetBikeFit();
  // They stand beside the scene, in the mesh's own space: far out in a world, numbers on the graphics card are too coarse for fingers.
  readonly #joints = new Bone();
  readonly #wheels = [this.#joint(classicPoints.wheelRear), this.#joint(classicPoints.wheelFront)];
  readonly #crank = this.#joint(classicPoints.crank);
  readonly #body: BodyJoints = {
    upper: this.#joint(bodyPoints.pelvis),
    head: new Bone(),
    limbs: sides.map((side) => ({ side, ...Object.fromEntries(limbJoints.map((name) => [name, this.#joint()])) }) as Limbs),
  };

  constructor(look: RiderLook, figure: RiderFigure, hair: number, ghost?: Material) {
    const { upper, head, limbs } = this.#body;
    head.position.copy(bodyPoints.neck).sub(bodyPoints.pelvis);
    upper.add(head);
    const geometry = geometries.use([figure, hair, ...Object.values(look)].join(), () => shapeOf(figure).painted(paintsOf(look, hair)));
    this.#owned.own(geometry);
    const material = ghost ?? this.#owned.own(materials.use("rider", riderMaterial)).part;
    this.mesh = new SkinnedMesh(geometry.part, material);
    this.mesh.bindMode = DetachedBindMode;
    const joints = [this.#joints, ...this.#wheels, this.#crank, upper, head, ...limbs.flatMap((limb) => limbJoints.map((name) => limb[name]))] as Bone[];
    this.mesh.bind(this.#owned.own(new Skeleton(joints, joints.map(() => new Matrix4()))), new Matrix4());
    this.mesh.boundingSphere = new Sphere(new Vector3(0, 0.85, 0), 1.2);
    this.mesh.castShadow = !ghost;
    if (ghost) this.mesh.renderOrder = 5;
  }

  pose(pose: SimplePose, wheelRad: number): void {
    for (const wheel of this.#wheels) wheel.rotation.x = wheelRad;
    this.#crank.rotation.x = pose.crankRad;
    poseSimpleBody(this.#body, this.#fit, pose);
    this.#joints.updateMatrixWorld();
  }

  dispose(): void { this.#owned.dispose(); }

  #joint(at?: Vector3): Bone {
    const joint = new Bone();
    if (at) joint.position.copy(at);
    this.#joints.add(joint);
    return joint;
  }
}

const geometries = new SharedParts<BufferGeometry>();
const materials = new SharedParts<Material>();
const shapes = new Map<RiderFigure, JointedShape>();

function shapeOf(figure: RiderFigure): JointedShape {
  const known = shapes.get(figure);
  if (known) return known;
  const { frame, wheel, crank } = classicBike();
  const { upper, head, ...limbs } = simpleBody(figure);
  const copies = (pieces: readonly Piece[]) => pieces.map((piece) => ({ ...piece, geometry: piece.geometry.clone() }));
  const shape = new JointedShape([frame, wheel, copies(wheel), crank, upper, head, ...sides.flatMap((side) => limbJoints.map((name) => side < 0 ? copies(limbs[name]) : limbs[name]))]);
  shapes.set(figure, shape);
  return shape;
}
