import type { Vector3 } from "three";
import { bikeModels } from "../../../src/world/riders/bikeCatalog";
import { at, moved, upward } from "../../../src/world/riders/bikes/bikeGeometry";

export type BikeName = keyof typeof bikeModels;

/** Measures of a bike that the program's catalog leaves open; lengths in metres. */
export interface Measures {
  wheelRadius: number;
  wheelbase: number;
  headAngleDeg: number;
  /** How far the front axle lies ahead of the steering axis. */
  rake: number;
  /** Height of the head tube's upper end above the ground, and its length. */
  headTop: number;
  headLength: number;
}

/**
 * The points and directions from which every part is placed. The bike faces +Z, +X is its left, and the ground is at 0.
 */
export type Layout = ReturnType<typeof layoutOf>;

export function layoutOf(
  name: BikeName,
  { wheelRadius, wheelbase, headAngleDeg, rake, headTop, headLength }: Measures,
) {
  const { bottomBracket, saddle, grip, drop, crankLength, pedalX } = bikeModels[name];
  const [axle, seat] = [at(...bottomBracket), at(...saddle)];
  const seatAxis = seat.clone().sub(axle).normalize();
  const seatNormal = at(0, -seatAxis.z, seatAxis.y);
  const [steerAxis, steerNormal] = [upward(180 - headAngleDeg), upward(90 - headAngleDeg)];
  const frontAxle = at(0, wheelRadius, wheelbase / 2);
  const onAxis = moved(frontAxle, [-rake, steerNormal]);
  /** Where the fork turns: the upper end of the head tube. */
  const pivot = moved(onAxis, [(headTop - onAxis.y) / steerAxis.y, steerAxis]);
  return {
    wheelRadius,
    headAngleDeg,
    headLength,
    crankLength,
    pedalX,
    seatAxis,
    seatNormal,
    steerAxis,
    steerNormal,
    frontAxle,
    pivot,
    rearAxle: at(0, wheelRadius, -wheelbase / 2),
    bottomBracket: axle,
    saddle: seat,
    grip: at(...grip),
    drop: drop && at(...drop),
    /**
     * Returns a point `up` along the steering axis from the pivot, `ahead` of that axis, and `left` of the bike's
     * middle.
     */
    onSteerer: (up: number, ahead = 0, left = 0): Vector3 =>
      moved(pivot, [up, steerAxis], [ahead, steerNormal]).setX(left),
    /**
     * Returns a point `down` along the seat post from the saddle, `ahead` of the post, and `left` of the bike's middle.
     */
    onPost: (down: number, ahead = 0, left = 0): Vector3 =>
      moved(seat, [-down, seatAxis], [ahead, seatNormal]).setX(left),
  };
}
