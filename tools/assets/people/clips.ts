import { Quaternion, Vector3 } from "three";
import { lerp, smoothStep } from "../../../src/core/easing";
import { Puppet } from "../kit/puppet";
import type { Bone, Clip } from "../kit/skeleton";
import { footAt, type Gait, gaits, pelvisDrops } from "./gaits";

const turns = (share: number) => Math.sin(share * 2 * Math.PI);
const right = new Vector3(1, 0, 0);
type Pose = (body: Puppet, share: number) => void;

/** What passers-by do, on the spot, for a figure 1.81 m tall. Each clip ends as it begins. */
export function personClips(bones: readonly Bone[]): Clip[] {
  const body = Puppet.of(bones);
  return [
    recorded(body, bones, "Walk", gaits.walk.durationS, 24, stride(body, gaits.walk)),
    recorded(body, bones, "Run", gaits.run.durationS, 16, stride(body, gaits.run)),
    recorded(body, bones, "Idle", 4, 20, (_, share) => { stand(body, share); hang(body, 0.04 * turns(share), 0.2); }),
    recorded(body, bones, "Clap", 0.9, 16, (_, share) => {
      stand(body, share);
      const apart = 0.035 + 0.085 * (0.5 + 0.5 * turns(2 * share)) ** 1.3;
      for (const way of [1, -1]) reachFor(body, way, new Vector3(way * apart, 1.235, 0.3), new Vector3(way, -0.7, -0.2), new Vector3(0, 0.9, 0.4));
    }),
    recorded(body, bones, "Wave", 1.25, 16, (_, share) => {
      stand(body, share);
      hang(body, 0, 0.2);
      reachFor(body, -1, new Vector3(-0.35 - 0.11 * turns(2 * share), 1.74, 0.17), new Vector3(-1, -0.9, 0), new Vector3(1, 0, 0));
    }),
    recorded(body, bones, "Sit", 4, 16, (_, share) => sit(body, share)),
  ];
}

function recorded(body: Puppet, bones: readonly Bone[], name: string, durationS: number, frames: number, pose: Pose): Clip {
  const timesS = Array.from({ length: frames + 1 }, (_, frame) => frame / frames * durationS);
  const moves = Object.fromEntries(bones.map((bone) => [bone.name, [] as number[]]));
  const translation: number[] = [];
  for (let frame = 0; frame <= frames; frame++) {
    body.reset();
    pose(body, frame % frames / frames);
    for (const { name: bone } of bones) moves[bone].push(...body.bone(bone).quaternion.toArray());
    translation.push(...body.bone("pelvis").position.toArray());
  }
  const turned = Object.entries(moves).map(([bone, rotation]) => [bone, bone === "pelvis" ? { rotation, translation } : { rotation }]);
  return { name, timesS, bones: Object.fromEntries(turned) as Clip["bones"] };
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

function plant(body: Puppet, side: string, ankle: Vector3, tilt: number): void {
  const leg = ["thigh", "calf", "foot", "ball"].map((name) => `${name}_${side}`);
  const knee = body.bend(leg, ankle, new Vector3(0, 0.1, 1));
  body.aim(leg[0], leg[1], knee.clone().sub(body.now(leg[0])), right);
  body.aim(leg[1], leg[2], ankle.clone().sub(knee), right);
  body.turnTo(leg[2], new Quaternion().setFromAxisAngle(right, tilt));
  // Toes stay on the ground while the heel rises.
  body.turnTo(leg[3], new Quaternion().setFromAxisAngle(right, tilt * (1 - 0.7 * smoothStep(0, 0.5, tilt))));
}

function stand(body: Puppet, share: number): void {
  const sway = turns(share);
  body.shift("pelvis", new Vector3(0.01 * sway, -0.012, 0));
  twist(body, "spine_02", 0.012 * turns(2 * share), 0.02 * sway, 0);
  twist(body, "Head", 0.02 * sway, 0.1 * turns(share + 0.2), 0);
  for (const [side, way] of [["l", 1], ["r", -1]] as const) plant(body, side, new Vector3(way * 0.115, 0.085, way * 0.02 - 0.03), 0);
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

function hang(body: Puppet, forwards: number, elbow: number): void {
  for (const way of [1, -1]) arm(body, way, way * forwards, elbow, 0);
}

/** An arm beside the body: how far it swings forwards, and how far its elbow is bent, in radians. */
function arm(body: Puppet, way: number, forwards: number, elbow: number, inwards: number): void {
  const [upper, fore, hand] = armOf(way);
  const direction = (angle: number, out: number) => new Vector3(way * out, -Math.cos(angle), Math.sin(angle));
  const thumb = (angle: number) => new Vector3(0, Math.sin(angle), Math.cos(angle));
  const front = new Vector3(0, 0, 1);
  body.aim(upper, fore, direction(forwards, 0.26), thumb(forwards), front);
  body.aim(fore, hand, direction(forwards + elbow, lerp(0.12, -0.3, inwards)), thumb(forwards + elbow), front);
}

/** The thumb looks to `thumb`. */
function reachFor(body: Puppet, way: number, wrist: Vector3, pole: Vector3, thumb: Vector3): void {
  const [upper, fore, hand] = armOf(way);
  const elbow = body.bend([upper, fore, hand], wrist, pole);
  const front = new Vector3(0, 0, 1);
  const along = elbow.clone().sub(body.now(upper));
  body.aim(upper, fore, along, new Vector3(0, 0.6, 1), front);
  body.aim(fore, hand, wrist.clone().sub(elbow), thumb, front);
}

const armOf = (way: number) => ["upperarm", "lowerarm", "hand"].map((name) => `${name}_${way > 0 ? "l" : "r"}`);

/** Forwards, to the left and to the side, on top of what the bone does already. */
function twist(body: Puppet, bone: string, nod: number, turn: number, tilt: number): void {
  const joint = body.bone(bone);
  joint.rotateY(turn).rotateX(nod).rotateZ(tilt);
  joint.updateWorldMatrix(false, true);
}
