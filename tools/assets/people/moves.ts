import { Quaternion, Vector3 } from "three";
import { lerp, smoothStep } from "../../../src/core/easing";
import type { Puppet } from "../kit/puppet";

export const turns = (share: number) => Math.sin(share * 2 * Math.PI);
const right = new Vector3(1, 0, 0);
const up = new Vector3(0, 1, 0);

export function plant(body: Puppet, side: string, ankle: Vector3, tilt: number, outwards = 0): void {
  const leg = ["thigh", "calf", "foot", "ball"].map((name) => `${name}_${side}`);
  const knee = body.bend(leg, ankle, new Vector3(Math.sin(outwards), 0.1, 1));
  body.aim(leg[0], leg[1], knee.clone().sub(body.now(leg[0])), right);
  body.aim(leg[1], leg[2], ankle.clone().sub(knee), right);
  const turn = new Quaternion().setFromAxisAngle(up, outwards);
  const tilted = (angle: number) => turn.clone().multiply(new Quaternion().setFromAxisAngle(right, angle));
  body.turnTo(leg[2], tilted(tilt));
  // Toes stay on the ground while the heel rises.
  body.turnTo(leg[3], tilted(tilt * (1 - 0.7 * smoothStep(0, 0.5, tilt))));
}

export function hang(body: Puppet, forwards: number, elbow: number): void {
  for (const way of [1, -1]) arm(body, way, way * forwards, elbow, 0);
}

/** An arm beside the body: how far it swings forwards, and how far its elbow is bent, in radians. */
export function arm(body: Puppet, way: number, forwards: number, elbow: number, inwards: number): void {
  const [upper, fore, hand] = armOf(way);
  const direction = (angle: number, out: number) => new Vector3(way * out, -Math.cos(angle), Math.sin(angle));
  const thumb = (angle: number) => new Vector3(0, Math.sin(angle), Math.cos(angle));
  const front = new Vector3(0, 0, 1);
  body.aim(upper, fore, direction(forwards, 0.17), thumb(forwards), front);
  body.aim(fore, hand, direction(forwards + elbow, lerp(0.05, -0.3, inwards)), thumb(forwards + elbow), front);
}

/** Raises a shoulder with its arm, by so many radians around the breastbone. */
export function shrug(body: Puppet, way: number, by: number): void {
  twist(body, `clavicle_${way > 0 ? "l" : "r"}`, 0, 0, way * by);
}

/** Bends an arm until its wrist is in a place. The elbow leans towards `pole`, and the thumb faces `thumb`. */
export function reachFor(body: Puppet, way: number, wrist: Vector3, pole: Vector3, thumb: Vector3): void {
  const [upper, fore, hand] = armOf(way);
  const elbow = body.bend([upper, fore, hand], wrist, pole);
  const front = new Vector3(0, 0, 1);
  const along = elbow.clone().sub(body.now(upper));
  body.aim(upper, fore, along, new Vector3(0, 0.6, 1), front);
  body.aim(fore, hand, wrist.clone().sub(elbow), thumb, front);
}

export const armOf = (way: number) => ["upperarm", "lowerarm", "hand"].map((name) => `${name}_${way > 0 ? "l" : "r"}`);

/** Turns a bone forwards, to the left and to the side, in radians, on top of what it does already. */
export function twist(body: Puppet, bone: string, nod: number, turn: number, tilt: number): void {
  const joint = body.bone(bone);
  joint.rotateY(turn).rotateX(nod).rotateZ(tilt);
  joint.updateWorldMatrix(false, true);
}
