import { Vector3 } from "three";
import { Puppet } from "../kit/puppet";
import { type Pose, recorded } from "../kit/recorded";
import type { Bone, Clip } from "../kit/skeleton";
import { type Bearing, pointHand, rest, stand } from "./bearing";
import { footAt, type Gait, gaits, pelvisDrops } from "./gaits";
import { arm, hang, plant, reachFor, shrug, turns, twist } from "./moves";

/** Makes the clips of passers-by, on the spot, for a figure 1.81 m tall. Each clip ends as it begins. */
export function personClips(bones: readonly Bone[], bearing: Bearing = {}): Clip[] {
  const body = Puppet.of(bones);
  const clip = (name: string, durationS: number, frames: number, pose: Pose) =>
    recorded(body, bones, { name, durationS, frames, carrier: "pelvis" }, pose);
  return [
    clip("Walk", gaits.walk.durationS, 24, stride(body, gaits.walk)),
    clip("Run", gaits.run.durationS, 16, stride(body, gaits.run)),
    clip("Idle", 4, 20, (_, share) => {
      stand(body, share, bearing);
      // Somebody who waits looks up the road and down again.
      twist(body, "neck_01", 0, 0.22 * turns(share + 0.15), 0);
      twist(body, "Head", 0.03 * turns(2 * share), 0.2 * turns(share + 0.1), 0);
      rest(body, share, bearing);
    }),
    clip("Clap", 0.9, 16, (_, share) => {
      clap(body, share, bearing);
    }),
    clip("Wave", 1.25, 16, (_, share) => {
      stand(body, share, { ...bearing, sways: 4 });
      twist(body, "Head", -0.05, -0.12, 0);
      hang(body, 0.05, 0.35);
      // The hand waves beside the head, with a bent elbow: an arm stretched out in front would be a salute.
      wave(body, 2 * share, new Vector3(-0.2, 0.35, 0.06), 0.09);
    }),
    clip("Sit", 4, 16, (_, share) => {
      sit(body, share);
    }),
  ];
}

/** The right hand swings around a place above its shoulder, palm ahead; the fingers follow the wrist. */
function wave(body: Puppet, rounds: number, above: Vector3, widthM: number): void {
  shrug(body, -1, 0.2);
  const wrist = new Vector3(-widthM * turns(rounds), -0.03 * turns(rounds) ** 2, 0)
    .add(above)
    .add(body.now("upperarm_r"));
  reachFor(body, -1, wrist, new Vector3(-1, -0.4, 0.1), new Vector3(1, 0, 0));
  pointHand(body, -1, new Vector3(-0.15 - 0.5 * turns(rounds - 0.08), 1, 0.05), new Vector3(1, 0, 0));
}

/** Palms meet before the breastbone, and the shoulders take part. */
function clap(body: Puppet, share: number, bearing: Bearing): void {
  const apart = (0.5 + 0.5 * turns(2 * share)) ** 1.2;
  stand(body, share, { ...bearing, sways: 3 });
  twist(body, "spine_02", 0.05 - 0.035 * apart, 0, 0);
  twist(body, "Head", 0.03 * apart, 0.2 * (bearing.carries ?? -1), 0);
  const chest = body.now("spine_03");
  for (const way of [1, -1]) {
    // The right hand comes from a little higher.
    const wrist = new Vector3(way * (0.024 + 0.085 * apart), -0.075 - 0.012 * way * apart, 0.27 - 0.02 * apart).add(
      chest,
    );
    reachFor(body, way, wrist, new Vector3(0.7 * way, -1, -0.25), new Vector3(0, 0.9, -0.4));
    pointHand(body, way, new Vector3(way * 0.25 * apart, 0.75, 0.6), new Vector3(0, 0.6, -0.75));
  }
}

/** Makes the poses of a gait: first the feet run their course over the ground, then the legs follow. */
function stride(body: Puppet, gait: Gait): Pose {
  const drops = pelvisDrops(gait);
  return (_, share) => {
    const swing = turns(share + 0.25);
    body.shift("pelvis", new Vector3(0.012 * turns(share + 0.1), -drops(share), 0));
    twist(body, "pelvis", gait.lean * 0.6, -gait.twist * swing, 0);
    twist(body, "spine_02", gait.lean * 0.5, gait.twist * 1.9 * swing, 0);
    twist(body, "neck_01", -gait.lean * 0.9, -gait.twist * 0.9 * swing, 0);
    for (const [side, way, later] of [
      ["l", 1, 0],
      ["r", -1, 0.5],
    ] as const) {
      const { ankle, tilt } = footAt(gait, share + later);
      plant(body, side, new Vector3(way * gait.apart, ankle[0], ankle[1]), tilt);
      const forwards = -gait.armSwing * turns(share + later + 0.25) + gait.armSwing * 0.1;
      arm(
        body,
        way,
        forwards,
        gait.elbow + 0.35 * gait.armSwing * (1 + Math.sign(forwards) * Math.min(1, Math.abs(forwards))),
        gait.armsIn,
      );
    }
  };
}

/** Poses somebody who sits: the lower back rounds, and the hands lie on the thighs. */
function sit(body: Puppet, share: number): void {
  body.shift("pelvis", new Vector3(0, -0.445, -0.12));
  twist(body, "pelvis", -0.27, 0, 0);
  twist(body, "spine_01", 0.2, 0, 0);
  twist(body, "spine_02", 0.2 + 0.012 * turns(share), 0, 0.02);
  twist(body, "spine_03", 0.12, 0, 0);
  twist(body, "neck_01", 0.03, 0, 0);
  twist(body, "Head", -0.18, 0.18 * turns(share), 0);
  for (const [side, way] of [
    ["l", 1],
    ["r", -1],
  ] as const) {
    plant(body, side, new Vector3(way * 0.14, 0.085, way > 0 ? 0.36 : 0.28), 0, way * 0.12);
    reachFor(
      body,
      way,
      new Vector3(way * 0.125, 0.655, 0.17 + 0.03 * way),
      new Vector3(way, -0.3, -0.8),
      new Vector3(-way * 0.6, 0.5, 0.2),
    );
  }
}
