import { type Bone, Matrix4, type Object3D, Quaternion, Vector3 } from "three";
import type { BikeFit } from "../../../../src/world/riders/figure/bikeFit";
import { grips } from "../../../../src/world/riders/figure/grips";

/** From the pedal's axle to the ball of the foot. */
const soleM = 0.045;

interface Joint { bone: Bone; place: Vector3; turn: Quaternion }

/** Seated with the hands on the hoods; `crankTurn` in radians. The figure must stand in its T-pose. */
export function rideAway(figure: Object3D, { sit, hoods, bb, crank, pedalX }: BikeFit, crankTurn: number, torso = 0.92): void {
  figure.updateMatrixWorld(true);
  const joints = new Map<string, Joint>();
  figure.traverse((object) => {
    if ((object as Bone).isBone) joints.set(object.name, { bone: object as Bone, place: object.getWorldPosition(new Vector3()), turn: object.getWorldQuaternion(new Quaternion()) });
  });
  const at = (name: string) => joints.get(name)!;
  const now = (name: string) => at(name).bone.getWorldPosition(new Vector3());
  const reach = (from: string, to: string) => at(from).place.distanceTo(at(to).place);

  const turnTo = (name: string, turn: Quaternion) => {
    const { bone } = at(name);
    bone.quaternion.copy(bone.parent!.getWorldQuaternion(new Quaternion()).invert().multiply(turn));
    bone.updateWorldMatrix(false, true);
  };
  const aim = (name: string, child: string, direction: Vector3, side: Vector3, restSide: Vector3) => {
    const rest = frame(at(child).place.clone().sub(at(name).place), restSide);
    turnTo(name, new Quaternion().setFromRotationMatrix(frame(direction, side).multiply(rest.transpose())).multiply(at(name).turn));
  };

  const right = new Vector3(1, 0, 0);
  const leaning = (angle: number) => new Vector3(0, Math.cos(angle), Math.sin(angle));
  const hip = sit.clone().add(new Vector3(0, 0.108, 0.02));
  aim("pelvis", "spine_01", leaning(torso * 0.75), right, right);
  at("pelvis").bone.position.add(hip.sub(now("thigh_l").add(now("thigh_r")).multiplyScalar(0.5)));
  const spine = ["pelvis", "spine_01", "spine_02", "spine_03", "neck_01", "Head"];
  [0.75, 0.95, 1, 1.02, 0.85].forEach((share, i) => aim(spine[i], spine[i + 1], leaning(torso * share), right, right));
  turnTo("Head", new Quaternion().setFromAxisAngle(right, 0.175));

  for (const [side, way] of [["l", 1], ["r", -1]] as const) {
    const mirrored = ({ x, y, z }: Vector3) => new Vector3(way * x, y, z);
    const [upper, fore, hand] = ["upperarm", "lowerarm", "hand"].map((name) => `${name}_${side}`);
    const grip = mirrored(hoods);
    const reached = now(upper).sub(now(`clavicle_${side}`)).normalize();
    const wanted = reached.clone().lerp(grip.clone().sub(now(`clavicle_${side}`)).normalize(), 0.2).normalize();
    turnTo(`clavicle_${side}`, new Quaternion().setFromUnitVectors(reached, wanted).multiply(at(`clavicle_${side}`).bone.getWorldQuaternion(new Quaternion())));
    const elbow = bend(now(upper), grip, reach(upper, fore), reach(fore, hand), new Vector3(0.3 * way, -0.8, -0.3));
    const palm = mirrored(grips.hoods.palm);
    aim(upper, fore, elbow.clone().sub(now(upper)), grip.clone().sub(elbow), new Vector3(0, 0, 1));
    aim(fore, hand, grip.clone().sub(elbow), palm, new Vector3(0, -1, 0));
    const along = grip.clone().sub(elbow).normalize().multiplyScalar(0.4).add(mirrored(grips.hoods.hand).multiplyScalar(0.6));
    aim(hand, `middle_01_${side}`, along, palm, new Vector3(0, -1, 0));
    for (const finger of ["thumb", "index", "middle", "ring", "pinky"]) {
      [0.9, 1.1, 1.1].forEach((curl, i) => at(`${finger}_0${i + 1}_${side}`).bone.rotateX(finger === "thumb" ? 0.35 : curl));
    }

    const turn = crankTurn + (way > 0 ? 0 : Math.PI);
    const tilt = (10.5 - 12.5 * Math.sin(turn) - 2 * Math.cos(turn)) * Math.PI / 180;
    const ball = new Vector3(way * pedalX, bb.y + soleM + crank * Math.cos(turn), bb.z + crank * Math.sin(turn));
    const ankle = ball.clone().add(new Vector3(0, 0.063 * Math.cos(tilt) + 0.128 * Math.sin(tilt), 0.063 * Math.sin(tilt) - 0.128 * Math.cos(tilt)));
    const [thigh, calf, foot] = ["thigh", "calf", "foot"].map((name) => `${name}_${side}`);
    const knee = bend(now(thigh), ankle, reach(thigh, calf), reach(calf, foot), new Vector3(0.02 * way, 0.1, 1));
    aim(thigh, calf, knee.clone().sub(now(thigh)), right, right);
    aim(calf, foot, ankle.clone().sub(knee), right, right);
    aim(foot, `ball_${side}`, ball.clone().sub(ankle), right, right);
  }
}

function frame(direction: Vector3, side: Vector3): Matrix4 {
  const x = direction.clone().normalize();
  const y = side.clone().addScaledVector(x, -side.dot(x)).normalize();
  return new Matrix4().makeBasis(x, y, new Vector3().crossVectors(x, y));
}

/** Where the joint between two limbs comes to lie. */
function bend(root: Vector3, target: Vector3, upper: number, lower: number, pole: Vector3): Vector3 {
  const along = target.clone().sub(root);
  const distance = Math.min(along.length(), upper + lower - 0.001);
  along.normalize();
  const share = (upper * upper - lower * lower + distance * distance) / (2 * distance);
  const out = pole.clone().addScaledVector(along, -pole.dot(along)).normalize();
  return root.clone().addScaledVector(along, share).addScaledVector(out, Math.sqrt(Math.max(0, upper * upper - share * share)));
}
