import { Quaternion, Vector3 } from "three";
import { lerp, smoothStep } from "../../../src/core/easing";
import { Puppet } from "../kit/puppet";
import { type Pose, recorded } from "../kit/recorded";
import type { Bone, Clip } from "../kit/skeleton";
import { footAt, type Gait, gaits, pelvisDrops } from "./gaits";

export const turns = (share: number) => Math.sin(share * 2 * Math.PI);
const right = new Vector3(1, 0, 0);
const up = new Vector3(0, 1, 0);

/** What passers-by do, on the spot, for a figure 1.81 m tall. Each clip ends as it begins. */
export function personClips(bones: readonly Bone[]): Clip[] {
  const body = Puppet.of(bones);
  const clip = (name: string, durationS: number, frames: number, pose: Pose) => recorded(body, bones, { name, durationS, frames, carrier: "pelvis" }, pose);
  return [
    clip("Walk", gaits.walk.durationS, 24, stride(body, gaits.walk)),
    clip("Run", gaits.run.durationS, 16, stride(body, gaits.run)),
    clip("Idle", 4, 20, (_, share) => {
      stand(body, share);
      // Somebody who waits looks up the road and down again.
      twist(body, "neck_01", 0, 0.22 * turns(share + 0.15), 0);
      twist(body, "Head", 0.03 * turns(2 * share), 0.2 * turns(share + 0.1), 0);
      hang(body, 0.05 * turns(share), 0.22);
    }),
    clip("Clap", 0.9, 16, (_, share) => {
      stand(body, share);
      // The right hand claps into the left one.
      const apart = (0.5 + 0.5 * turns(2 * share)) ** 1.3;
      for (const way of [1, -1]) {
        const wrist = new Vector3(way * 0.032 + (way > 0 ? 0.05 : -0.15) * apart, 1.22 + (way > 0 ? -0.01 : 0.045) * apart, 0.3);
        reachFor(body, way, wrist, new Vector3(0.45 * way, -1, -0.25), new Vector3(0, 0.9, 0.4));
      }
    }),
    clip("Wave", 1.25, 16, (_, share) => {
      stand(body, share);
      hang(body, 0, 0.2);
      reachFor(body, -1, new Vector3(-0.35 - 0.11 * turns(2 * share), 1.74, 0.17), new Vector3(-1, -0.9, 0), new Vector3(1, 0, 0));
    }),
    clip("Sit", 4, 16, (_, share) => sit(body, share)),
  ];
}

/** First the feet run their course over the ground, then the legs follow. */
function stride(body: Puppet, gait: Gait): Pose {
  const drops = pelvisDrops(gait);
  return (_, share) => {
    const swing = turns(share + 0.25);
    body.shift("pelvis", new Vector3(0.012 * turns(share + 0.1), -drops(share), 0));
    twist(body, "pelvis", gait.lean * 0.6, -gait.twist * swing, 0);
    twist(body, "spine_02", gait.lean * 0.5, gait.twist * 1.9 * swing, 0);
    twist(body, "neck_01", -gait.lean * 0.9, -gait.twist * 0.9 * swing, 0);
    for (const [side, way, later] of [["l", 1, 0], ["r", -1, 0.5]] as const) {
      const { ankle, tilt } = footAt(gait, share + later);
      plant(body, side, new Vector3(way * gait.apart, ankle[0], ankle[1]), tilt);
      const forwards = -gait.armSwing * turns(share + later + 0.25) + gait.armSwing * 0.1;
      arm(body, way, forwards, gait.elbow + 0.35 * gait.armSwing * (1 + Math.sign(forwards) * Math.min(1, Math.abs(forwards))), gait.armsIn);
    }
  };
}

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

/** The weight rests on the right leg; the left one stands ahead, a little bent. */
export function stand(body: Puppet, share: number): void {
  const sway = turns(share);
  body.shift("pelvis", new Vector3(-0.025 + 0.016 * sway, -0.004, 0));
  twist(body, "pelvis", 0, 0.05, -0.045 + 0.012 * sway);
  twist(body, "spine_01", 0.01, 0, 0.05 - 0.012 * sway);
  twist(body, "spine_02", 0.012 * turns(2 * share), 0.03 * sway, 0.03);
  twist(body, "Head", 0.03 * sway, 0.12 * turns(share + 0.2), -0.02);
  plant(body, "r", new Vector3(-0.1, 0.085, -0.03), 0, -0.16);
  plant(body, "l", new Vector3(0.135, 0.085, 0.06), 0, 0.26);
}

function sit(body: Puppet, share: number): void {
  body.shift("pelvis", new Vector3(0, -0.445, -0.12));
  twist(body, "pelvis", -0.06, 0, 0);
  twist(body, "spine_02", 0.1 + 0.012 * turns(share), 0, 0);
  twist(body, "Head", 0.02, 0.18 * turns(share), 0);
  for (const [side, way] of [["l", 1], ["r", -1]] as const) {
    plant(body, side, new Vector3(way * 0.13, 0.085, 0.33), 0);
    reachFor(body, way, new Vector3(way * 0.13, 0.675, 0.2), new Vector3(way, -0.3, -0.8), new Vector3(-way * 0.6, 0.5, 0.2));
  }
}

export function hang(body: Puppet, forwards: number, elbow: number): void {
  for (const way of [1, -1]) arm(body, way, way * forwards, elbow, 0);
}

/** An arm beside the body: how far it swings forwards, and how far its elbow is bent, in radians. */
function arm(body: Puppet, way: number, forwards: number, elbow: number, inwards: number): void {
  const [upper, fore, hand] = armOf(way);
  const direction = (angle: number, out: number) => new Vector3(way * out, -Math.cos(angle), Math.sin(angle));
  const thumb = (angle: number) => new Vector3(0, Math.sin(angle), Math.cos(angle));
  const front = new Vector3(0, 0, 1);
  body.aim(upper, fore, direction(forwards, 0.17), thumb(forwards), front);
  body.aim(fore, hand, direction(forwards + elbow, lerp(0.05, -0.3, inwards)), thumb(forwards + elbow), front);
}

/** The thumb looks to `thumb`. */
export function reachFor(body: Puppet, way: number, wrist: Vector3, pole: Vector3, thumb: Vector3): void {
  const [upper, fore, hand] = armOf(way);
  const elbow = body.bend([upper, fore, hand], wrist, pole);
  const front = new Vector3(0, 0, 1);
  const along = elbow.clone().sub(body.now(upper));
  body.aim(upper, fore, along, new Vector3(0, 0.6, 1), front);
  body.aim(fore, hand, wrist.clone().sub(elbow), thumb, front);
}

const armOf = (way: number) => ["upperarm", "lowerarm", "hand"].map((name) => `${name}_${way > 0 ? "l" : "r"}`);

/** Forwards, to the left and to the side, on top of what the bone does already. */
export function twist(body: Puppet, bone: string, nod: number, turn: number, tilt: number): void {
  const joint = body.bone(bone);
  joint.rotateY(turn).rotateX(nod).rotateZ(tilt);
  joint.updateWorldMatrix(false, true);
}
