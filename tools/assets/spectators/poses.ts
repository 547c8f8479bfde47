import { Quaternion, Vector3 } from "three";
import { pointHand, stand } from "../people/bearing";
import { personClips } from "../people/clips";
import type { PersonLook } from "../people/looks";
import { hang, plant, reachFor, shrug, turns, twist } from "../people/moves";
import { Puppet } from "../kit/puppet";
import { type Pose, recorded } from "../kit/recorded";
import type { Bone, Clip } from "../kit/skeleton";

/** Makes the clips of spectators: all that passers-by do, and what only people at a race do. */
export function spectatorClips(bones: readonly Bone[], { bearing }: PersonLook): Clip[] {
  const body = Puppet.of(bones);
  const clip = (name: string, durationS: number, frames: number, pose: Pose) =>
    recorded(body, bones, { name, durationS, frames, carrier: "pelvis" }, pose);
  return [
    ...personClips(bones, bearing),
    clip("Cheer", 1.1, 16, (_, share) => {
      stand(body, share, { ...bearing, sways: 5 });
      twist(body, "neck_01", -0.1, 0, 0);
      // Both arms high and wide, one always a little ahead of the other; they come down by a hand's length with each
      // shout.
      for (const way of [1, -1]) {
        const down = 0.5 - 0.5 * turns(2 * share - 0.15 + 0.06 * way);
        shrug(body, way, 0.25);
        const wrist = new Vector3(way * (0.155 + 0.03 * down), 0.43 - 0.14 * down, 0.05 + 0.06 * down).add(
          body.now(way > 0 ? "upperarm_l" : "upperarm_r"),
        );
        reachFor(body, way, wrist, new Vector3(way, -0.3, 0.3), new Vector3(-way, 0, 0.1));
        pointHand(body, way, new Vector3(way * 0.3, 1, 0.05 - 0.2 * down), new Vector3(-way, 0, 0.1));
      }
    }),
    clip("Flag", 1.8, 20, (_, share) => {
      stand(body, share, bearing);
      hang(body, 0, 0.25);
      reachFor(
        body,
        -1,
        new Vector3(-0.36 + 0.08 * turns(share), 1.34 + 0.03 * turns(2 * share), 0.27),
        new Vector3(-0.7, -1, 0),
        new Vector3(0, 1, -0.3),
      );
    }),
    clip("Sign", 3, 16, (_, share) => {
      stand(body, share, bearing);
      hang(body, 0, 0.3);
      reachFor(
        body,
        -1,
        new Vector3(-0.26, 1.13 + 0.02 * turns(share), 0.24),
        new Vector3(-0.5, -1, -0.4),
        new Vector3(0, 1, 0),
      );
    }),
    clip("Photograph", 4, 4, () => {
      stand(body, 0, bearing);
      holdCamera(body);
    }),
    clip("Kneel", 4, 4, () => {
      body.shift("pelvis", new Vector3(0, -0.5, -0.08));
      twist(body, "spine_01", 0.2, 0, 0);
      twist(body, "spine_02", 0.12, 0, 0);
      plant(body, "r", new Vector3(-0.12, 0.13, -0.35), 1.2);
      plant(body, "l", new Vector3(0.15, 0.085, 0.27), 0, 0.1);
      holdCamera(body);
    }),
  ];
}

/** Holds a camera before the eyes: one hand at its side, the other one below the lens. */
function holdCamera(body: Puppet): void {
  body.turnTo("Head", new Quaternion());
  const head = body.now("Head");
  reachFor(body, -1, new Vector3(-0.11, 0.02, 0.13).add(head), new Vector3(-0.8, -1, 0), new Vector3(0.5, 0.3, -0.8));
  reachFor(body, 1, new Vector3(0.07, -0.02, 0.17).add(head), new Vector3(0.9, -1, 0), new Vector3(0.5, 0.2, 0.8));
}
