import type { Point } from "../../kit/vectors";

/** What makes one body differ from another; all measures are those of somebody 1.81 m tall. */
export interface Form {
  isFemale: boolean;
  /** Whether it has a cyclist's build: narrow hips below a broad, round back, which is what one sees from behind. */
  isRider?: boolean;
  /** −1 thin, 0 like a trained cyclist, 1 round. */
  girth?: number;
  /** 0 young to 1 old. */
  age?: number;
  /** How far the arms hang below the horizontal, in radians. */
  armsDown?: number;
  /** How much further in, and lower, the shoulders are than a rider's: they sink when arms hang. */
  sunkM?: number;
  /**
   * Pose of empty hands: 0 with curled fingers side by side, as they hang; 1 flat, with fingers and thumb spread. If
   * left out, the fingers are straight.
   */
  openHands?: number;
  /** How far the legs stand apart, in metres aside per metre down. */
  legsApart?: number;
  /** Features of the face, 0 to 1. */
  africanFace?: number;
  asianFace?: number;
}

/** Riders spread their legs a little, so that the skin between them has room to move. */
const legsApart = 0.19;
export const legAside = (y: number, { legsApart: apart = legsApart }: Pick<Form, "legsApart"> = {}): number =>
  apart * Math.max(0, 0.971 - Math.max(y, 0.085));

/** Joints at the middle and on the left, with the arms stretched sideways. */
export const joints = {
  root: [0, 0, 0],
  pelvis: [0, 0.99, -0.005],
  spine_01: [0, 1.09, -0.005],
  spine_02: [0, 1.2, -0.01],
  spine_03: [0, 1.311, -0.016],
  neck_01: [0, 1.52, -0.026],
  Head: [0, 1.6, -0.006],
  clavicle: [0.03, 1.452, 0],
  upperarm: [0.212, 1.452, -0.016],
  lowerarm: [0.463, 1.452, -0.02],
  hand: [0.706, 1.452, -0.012],
  thigh: [0.114, 0.971, 0],
  calf: [0.112 + legAside(0.542), 0.542, 0.006],
  foot: [0.108 + legAside(0.085), 0.085, -0.03],
  ball: [0.112 + legAside(0.022), 0.022, 0.098],
} satisfies Record<string, Point>;
