import type { Pixels } from "../../kit/images";
import type { Point } from "../../kit/vectors";
import type { View } from "../draw/camera";
import type { Light } from "../draw/light";
import type { Paint } from "../draw/paint";
import { draw } from "../draw/picture";
import type { Thing } from "../draw/plate";
import type { ShadowArea } from "../draw/shadows";
import { ground } from "../things/ground";
import { type Land, Road, type RoadOptions } from "../things/road";

/** A landscape and what stands in it. The viewer looks along +Z, so that +X is on the left. */
export interface Outdoors {
  light: Light;
  wild: Land;
  soil: Paint;
  road: { passes: readonly (readonly [x: number, z: number])[] } & RoadOptions;
  /**
   * Where the viewer stands, with eyes `eyeM` above the ground, and where they look: `heading` in degrees to the left,
   * `pitch` upwards.
   */
  look: { at: readonly [x: number, z: number]; eyeM: number; heading?: number; pitch?: number; fovDegrees?: number };
  things: (place: Place) => readonly Thing[];
  /** Area around near things, whose shadows must be fine. */
  focus?: (place: Place) => ShadowArea;
}

export interface Place {
  road: Road;
  land: Land;
  view: View;
}

export function outdoors(scene: Outdoors, [width, height]: readonly [number, number]): Pixels {
  const {
    light,
    look: {
      at: [x, z],
      eyeM,
      heading = 0,
      pitch = 0,
      fovDegrees = 32,
    },
  } = scene;
  const road = new Road(scene.road.passes, scene.wild, scene.road);
  const eye: Point = [x, road.land(x, z) + eyeM, z];
  const [turn, rise] = [(heading * Math.PI) / 180, Math.tan((pitch * Math.PI) / 180)];
  const view = { at: eye, to: [x + Math.sin(turn), eye[1] + rise, z + Math.cos(turn)] as Point, fovDegrees };
  const place = { road, land: road.land, view };
  // Half the angle that the ground covers, in degrees. It is wider than the picture: what stands beside it may still
  // throw its shadow into it.
  const halfDegrees = (Math.atan((Math.tan((fovDegrees * Math.PI) / 360) * width) / height) * 180) / Math.PI + 20;
  const middle = (away: number): Point => [
    x + Math.sin(turn) * away,
    road.land(x + Math.sin(turn) * away, z + Math.cos(turn) * away),
    z + Math.cos(turn) * away,
  ];
  return draw(
    {
      view,
      light,
      things: [
        { mesh: ground(road.land, view, halfDegrees), paint: { ...scene.soil, isGround: true } },
        ...road.things(eye),
        ...scene.things(place),
      ],
      shadows: [
        ...(scene.focus ? [scene.focus(place)] : []),
        { at: middle(55), radiusM: 60 },
        { at: middle(380), radiusM: 400 },
        { at: middle(2000), radiusM: 2400 },
      ],
    },
    width,
    height,
  );
}
