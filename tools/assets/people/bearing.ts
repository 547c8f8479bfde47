import { Vector3 } from "three";
import type { Puppet } from "../kit/puppet";
import { armOf, hang, plant, reachFor, shrug, turns, twist } from "./moves";

/** How somebody stands while nothing happens. */
export interface Bearing {
  /** The leg that bears the weight: 1 for the left one, −1 for the right one. */
  carries?: 1 | -1;
  arms?: "hanging" | "pocket" | "folded" | "hip" | "behind" | "shading";
  /** How bent the back is, 0 to 1. */
  stoop?: number;
  /** How much the weight goes to and fro: 1 with breath, 5 with joy. */
  sways?: number;
}

/**
 * Poses somebody whose weight rests on one leg. The hip above it is up, the other knee is soft, and the shoulders lean
 * against the hips.
 */
export function stand(body: Puppet, share: number, { carries = -1, stoop = 0, sways = 1 }: Bearing = {}): void {
  const sway = sways * turns(share);
  const way = carries;
  body.shift("pelvis", new Vector3(way * (0.048 + 0.006 * sway), 0, 0));
  twist(body, "pelvis", 0.02, way * -0.06, way * (0.105 + 0.01 * sway));
  twist(body, "spine_01", 0.01 + 0.06 * stoop, 0, way * -(0.1 + 0.01 * sway));
  twist(body, "spine_02", 0.012 * turns(2 * share) + 0.14 * stoop, way * 0.05, way * -0.075);
  twist(body, "spine_03", 0.16 * stoop, 0, way * -0.03);
  twist(body, "neck_01", 0.07 + 0.04 * stoop, 0, way * 0.04);
  twist(body, "Head", -0.05 - 0.3 * stoop + 0.02 * turns(share), 0.03 * turns(share), way * 0.035);
  const [carrying, resting] = way > 0 ? ["l", "r"] : ["r", "l"];
  const under = new Vector3(way * 0.07, 0.085, -0.02);
  // The leg that bears the weight is all but straight.
  const hip = body.now(`thigh_${carrying}`);
  const legM =
    body.length(`thigh_${carrying}`, `calf_${carrying}`) + body.length(`calf_${carrying}`, `foot_${carrying}`) - 0.002;
  body.shift(
    "pelvis",
    new Vector3(0, under.y + Math.sqrt(legM ** 2 - (hip.x - under.x) ** 2 - (hip.z - under.z) ** 2) - hip.y, 0),
  );
  plant(body, carrying, under, 0, way * 0.14);
  plant(body, resting, new Vector3(way * -0.155, 0.085, 0.085), 0, way * -0.42);
}

/** Poses the arms of somebody who stands. */
export function rest(body: Puppet, share: number, { arms = "hanging", carries = -1 }: Bearing): void {
  hang(body, 0.05 * turns(share) + 0.04, 0.32);
  const chest = body.now("spine_03");
  const hips = body.now("pelvis");
  const breath = 0.004 * turns(2 * share);
  const from = (joint: Vector3, x: number, y: number, z: number) => new Vector3(x, y, z).add(joint);
  if (arms === "pocket") {
    reachFor(
      body,
      -carries,
      from(hips, -carries * 0.178, 0.012, 0.025),
      new Vector3(-carries * 0.55, 0, -1),
      new Vector3(0, 0, 1),
    );
    pointHand(body, -carries, new Vector3(carries * 0.3, -1, 0.22), new Vector3(0, 0.2, 1));
  }
  if (arms === "hip") {
    reachFor(
      body,
      carries,
      from(hips, carries * 0.215, 0.07, -0.01),
      new Vector3(carries, 0.1, -0.45),
      new Vector3(0, 0, 1),
    );
    pointHand(body, carries, new Vector3(carries * -0.25, -0.55, 0.8), new Vector3(0, 0.8, 0.5));
  }
  if (arms === "behind") {
    for (const way of [1, -1]) {
      reachFor(
        body,
        way,
        from(hips, way * 0.06, 0.01 + 0.02 * way, -0.185 - 0.015 * way),
        new Vector3(way, 0, -0.35),
        new Vector3(0, -1, 0),
      );
    }
  }
  if (arms === "folded") {
    reachFor(body, 1, from(chest, -0.06, -0.125 + breath, 0.16), new Vector3(1, -1, -0.2), new Vector3(0, 1, 0.2));
    pointHand(body, 1, new Vector3(-1, 0.25, -0.35), new Vector3(0, 1, 0.2));
    reachFor(body, -1, from(chest, 0.06, -0.1 + breath, 0.198), new Vector3(-1, -1, -0.2), new Vector3(0, 1, 0.2));
    pointHand(body, -1, new Vector3(1, 0.1, -0.45), new Vector3(0, 1, 0.2));
  }
  if (arms === "shading") {
    const head = body.now("Head");
    shrug(body, carries, 0.15);
    reachFor(
      body,
      carries,
      from(head, carries * 0.155, 0.095 + breath, 0.085),
      new Vector3(carries, -0.8, 0.1),
      new Vector3(0, -0.2, -1),
    );
    pointHand(body, carries, new Vector3(-carries, 0.22, 0.3), new Vector3(0, -0.35, -1));
  }
}

/** Points a hand alone, from its wrist; its thumb faces `thumb`. */
export function pointHand(body: Puppet, way: number, direction: Vector3, thumb: Vector3): void {
  const hand = armOf(way)[2];
  body.aim(hand, hand.replace("hand", "middle_01"), direction, thumb, new Vector3(0, 0, 1));
}
