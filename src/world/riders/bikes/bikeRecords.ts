import type { Object3D, Vector3 } from "three";
import type { BikeType } from "../../../core/settings";

export interface BikeLook {
  /** Colour of the frame. */
  color: number;
  accent?: number;
  tape?: number;
  tanWalls?: boolean;
  /** Metres from the bottom bracket along the seat tube. */
  saddleHeight?: number;
  type?: BikeType;
}

interface Sides {
  l: Vector3;
  r: Vector3;
}

/** Where a rider meets the bike, in the bike's space. */
export interface BikeAnchors {
  /** The top of the saddle on the line of the seat tube, and where the sit bones rest. */
  saddle: Vector3;
  saddleSit: Vector3;
  /** Where hands hold: hoods or grips, drops, tops. */
  bar: Sides;
  drops: Sides;
  tops: Sides;
  pedalAxis: Vector3;
  crankLength: number;
  pedalX: number;
  /** Height of the pedal's face above its axle. */
  pedalTop: number;
  frontAxle: Vector3;
  rearAxle: Vector3;
  wheelRadius: number;
  steerAxis: { origin: Vector3; dir: Vector3 };
}

/** A bike, however it was built. */
export interface BikeParts {
  root: Object3D;
  wheelF: Object3D;
  wheelR: Object3D;
  crank: Object3D;
  pedalL: Object3D;
  pedalR: Object3D;
  /** Turns about its own Y. */
  steer: Object3D;
  anchors: BikeAnchors;
  triangles: number;
}

export function copyBikeAnchors(anchors: BikeAnchors): BikeAnchors {
  const both = ({ l, r }: Sides) => ({ l: l.clone(), r: r.clone() });
  const {
    saddle,
    saddleSit,
    bar,
    drops,
    tops,
    pedalAxis,
    frontAxle,
    rearAxle,
    steerAxis: { origin, dir },
  } = anchors;
  return {
    ...anchors,
    saddle: saddle.clone(),
    saddleSit: saddleSit.clone(),
    bar: both(bar),
    drops: both(drops),
    tops: both(tops),
    pedalAxis: pedalAxis.clone(),
    frontAxle: frontAxle.clone(),
    rearAxle: rearAxle.clone(),
    steerAxis: { origin: origin.clone(), dir: dir.clone() },
  };
}
