import { type Object3D, Quaternion, Vector3 } from "three";
import type { BikeFit } from "../../../../src/world/riders/figure/bikeFit";
import { grips } from "../../../../src/world/riders/figure/grips";
import { Puppet } from "../../kit/puppet";

/** From the pedal's axle to the ball of the foot. */
const soleM = 0.045;
const right = new Vector3(1, 0, 0);
const leaning = (angle: number) => new Vector3(0, Math.cos(angle), Math.sin(angle));

/** Seated with the hands on the hoods; `crankTurn` in radians. The figure must stand in its T-pose. */
export function rideAway(figure: Object3D, { sit, hoods, bb, crank, pedalX }: BikeFit, crankTurn: number, torso = 0.92): void {
  const body = new Puppet(figure);
  const hip = sit.clone().add(new Vector3(0, 0.108, 0.02));
  body.aim("pelvis", "spine_01", leaning(torso * 0.75), right);
  body.shift("pelvis", hip.sub(body.now("thigh_l").add(body.now("thigh_r")).multiplyScalar(0.5)));
  const spine = ["spine_01", "spine_02", "spine_03", "neck_01", "Head"];
  [0.95, 1, 1.02, 0.85].forEach((share, i) => body.aim(spine[i], spine[i + 1], leaning(torso * share), right));
  body.turnTo("Head", new Quaternion().setFromAxisAngle(right, 0.175));

  for (const [side, way] of [["l", 1], ["r", -1]] as const) {
    const mirrored = ({ x, y, z }: Vector3) => new Vector3(way * x, y, z);
    const [clavicle, upper, fore, hand, middle] = ["clavicle", "upperarm", "lowerarm", "hand", "middle_01"].map((name) => `${name}_${side}`);
    const wrist = mirrored(hoods);
    const shoulder = body.now(upper).sub(body.now(clavicle)).normalize();
    const reaching = shoulder.clone().lerp(wrist.clone().sub(body.now(clavicle)).normalize(), 0.2).normalize();
    body.turnTo(clavicle, new Quaternion().setFromUnitVectors(shoulder, reaching).multiply(body.bone(clavicle).getWorldQuaternion(new Quaternion())));
    const elbow = body.bend([upper, fore, hand], wrist, new Vector3(0.3 * way, -0.8, -0.3));
    const forearm = wrist.clone().sub(elbow).normalize();
    const [palm, down] = [mirrored(grips.hoods.palm), new Vector3(0, -1, 0)];
    body.aim(upper, fore, elbow.clone().sub(body.now(upper)), forearm, new Vector3(0, 0, 1));
    body.aim(fore, hand, forearm, palm, down);
    body.aim(hand, middle, forearm.clone().multiplyScalar(0.4).addScaledVector(mirrored(grips.hoods.hand), 0.6), palm, down);
    for (const finger of ["thumb", "index", "middle", "ring", "pinky"]) {
      [0.9, 1.1, 1.1].forEach((curl, i) => body.bone(`${finger}_0${i + 1}_${side}`).rotateX(finger === "thumb" ? 0.35 : curl));
    }

    const turn = crankTurn + (way > 0 ? 0 : Math.PI);
    const tilt = (10.5 - 12.5 * Math.sin(turn) - 2 * Math.cos(turn)) * Math.PI / 180;
    const ball = new Vector3(way * pedalX, bb.y + soleM + crank * Math.cos(turn), bb.z + crank * Math.sin(turn));
    const ankle = ball.clone().add(new Vector3(0, 0.063 * Math.cos(tilt) + 0.128 * Math.sin(tilt), 0.063 * Math.sin(tilt) - 0.128 * Math.cos(tilt)));
    const leg = ["thigh", "calf", "foot", "ball"].map((name) => `${name}_${side}`);
    const knee = body.bend(leg, ankle, new Vector3(0.02 * way, 0.1, 1));
    [knee, ankle, ball].forEach((end, i) => body.aim(leg[i], leg[i + 1], end.clone().sub(body.now(leg[i])), right));
  }
}
