import { Bone as Joint, Group, Matrix4, type Object3D, Quaternion, Vector3 } from "three";
import { type Bone, restMatrix } from "./skeleton";

/** A skeleton that is posed by pointing its bones somewhere. It starts at rest. */
export class Puppet {
  readonly #joints = new Map<
    string,
    { bone: Object3D; place: Vector3; turn: Quaternion; own: [Vector3, Quaternion] }
  >();

  constructor(figure: Object3D) {
    figure.updateMatrixWorld(true);
    figure.traverse((bone) => {
      if (!(bone as Joint).isBone) return;
      this.#joints.set(bone.name, {
        bone,
        place: bone.getWorldPosition(new Vector3()),
        turn: bone.getWorldQuaternion(new Quaternion()),
        own: [bone.position.clone(), bone.quaternion.clone()],
      });
    });
  }

  static of(bones: readonly Bone[]): Puppet {
    const figure = new Group();
    const joints = new Map<string, Joint>();
    const rests = new Map(bones.map((bone) => [bone.name, restMatrix(bone)]));
    for (const { name, parent } of bones) {
      const joint = Object.assign(new Joint(), { name });
      const toParent = parent ? rests.get(parent)!.clone().invert() : new Matrix4();
      toParent.multiply(rests.get(name)!).decompose(joint.position, joint.quaternion, joint.scale);
      (parent ? joints.get(parent)! : figure).add(joint);
      joints.set(name, joint);
    }
    return new Puppet(figure);
  }

  reset(): void {
    for (const {
      bone,
      own: [place, turn],
    } of this.#joints.values()) {
      bone.position.copy(place);
      bone.quaternion.copy(turn);
    }
    [...this.#joints.values()][0].bone.updateWorldMatrix(true, true);
  }

  bone(name: string): Object3D {
    return this.#at(name).bone;
  }
  now(name: string): Vector3 {
    return this.bone(name).getWorldPosition(new Vector3());
  }
  length(from: string, to: string): number {
    return this.#at(from).place.distanceTo(this.#at(to).place);
  }

  /** Moves a bone, and all that hangs on it, by so many metres. */
  shift(name: string, by: Vector3): void {
    const { bone } = this.#at(name);
    bone.position.copy(bone.parent!.worldToLocal(this.now(name).add(by)));
    bone.updateWorldMatrix(false, true);
  }

  /** Gives a bone the rotation `turn` in the world, whatever its parent does. */
  turnTo(name: string, turn: Quaternion): void {
    const { bone } = this.#at(name);
    bone.quaternion.copy(bone.parent!.getWorldQuaternion(new Quaternion()).invert().multiply(turn));
    bone.updateWorldMatrix(false, true);
  }

  /**
   * Points a bone, with its next joint `child`, in a direction. The side that faced `restSide` at rest then faces
   * `side`.
   */
  aim(name: string, child: string, direction: Vector3, side: Vector3, restSide = side): void {
    const { place, turn } = this.#at(name);
    const rest = frame(this.#at(child).place.clone().sub(place), restSide);
    this.turnTo(
      name,
      new Quaternion().setFromRotationMatrix(frame(direction, side).multiply(rest.transpose())).multiply(turn),
    );
  }

  /**
   * Returns where an elbow or a knee comes to lie when the end of the limb reaches for `target`. It leans towards
   * `pole`.
   */
  bend([upper, lower, end]: readonly string[], target: Vector3, pole: Vector3): Vector3 {
    const [first, second, root] = [this.length(upper, lower), this.length(lower, end), this.now(upper)];
    const along = target.clone().sub(root);
    const distance = Math.min(Math.max(along.length(), Math.abs(first - second) + 0.001), first + second - 0.001);
    along.normalize();
    const share = (first * first - second * second + distance * distance) / (2 * distance);
    const out = pole.clone().addScaledVector(along, -pole.dot(along)).normalize();
    return root
      .addScaledVector(along, share)
      .addScaledVector(out, Math.sqrt(Math.max(0, first * first - share * share)));
  }

  #at(name: string) {
    const joint = this.#joints.get(name);
    if (!joint) throw new Error(`There is no bone ${name}.`);
    return joint;
  }
}

function frame(direction: Vector3, side: Vector3): Matrix4 {
  const x = direction.clone().normalize();
  const y = side.clone().addScaledVector(x, -side.dot(x)).normalize();
  return new Matrix4().makeBasis(x, y, new Vector3().crossVectors(x, y));
}
