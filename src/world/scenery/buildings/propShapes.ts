import { BufferAttribute, BufferGeometry, CylinderGeometry, SphereGeometry } from "three";
import type { Point } from "../../mesh/polygons";
import { boxAt, type ColouredPart, mergeColoured } from "../../road/kit/colouredParts";

const white = 0xf3f4f5;
const towerFoot = 0xbdbab3;
const hull = 0xf4f4f2;
const deck = 0xa57c52;
const mast = 0xcfcfcf;
const mainSail = 0xfbfbf8;
const jib = 0xff8a5e;

/** Height of a built turbine's hub above its foot, and how far it lies in front of the tower's middle. */
export const hubM = { y: 46.8, z: 2.2 };

/** Three blades around a hub on the origin, one of them upright. */
export function rotorShape(): BufferGeometry {
  const blade = (turn: number): ColouredPart => [
    new CylinderGeometry(0.18, 0.55, 22, 6)
      .scale(1.4, 1, 0.35)
      .rotateY(-0.25)
      .translate(0, 11.5, 0)
      .rotateZ((turn * Math.PI) / 180),
    white,
  ];
  return mergeColoured([[new SphereGeometry(1.1, 12, 8).scale(1, 1, 1.5 / 1.1), white], ...[0, 120, 240].map(blade)]);
}

export function towerShape(): BufferGeometry {
  return mergeColoured([
    [new CylinderGeometry(0.9, 1.7, 46, 20).translate(0, 23, 0), white],
    [boxAt(2, 2.2, 5.2, 0, 46.8, -0.6), white],
    [new CylinderGeometry(2.4, 2.6, 0.6, 16).translate(0, 0.3, 0), towerFoot],
  ]);
}

/** A small sailing boat with its bow at +z, on the water at y = 0. */
export function boatShape(): BufferGeometry {
  // Half a round body with its belly down, which narrows towards the bow.
  const body = new CylinderGeometry(0.12, 0.95, 5.8, 10, 1, false, -Math.PI / 2, Math.PI)
    .rotateX(Math.PI / 2)
    .scale(1, 0.85, 1)
    .translate(0, 0.5, 0);
  return mergeColoured([
    [body, hull],
    [plate([-0.9, 0.5, -2.85], [0.08, 0.5, 2.85], [0.9, 0.5, -2.85]), deck],
    [boxAt(0.85, 0.35, 1.5, 0, 0.7, -0.6), hull],
    [new CylinderGeometry(0.05, 0.06, 7, 6).translate(0, 3.7, 0.4), mast],
    [plate([0, 0.8, 0.45], [0, 7, 0.45], [0, 1, -2.15]), mainSail],
    [plate([0, 0.9, 0.35], [0, 6.1, 0.35], [0, 1, 2.35]), jib],
  ]);
}

/** A plate with three corners. */
function plate(...corners: readonly [Point, Point, Point]): BufferGeometry {
  const shape = new BufferGeometry().setAttribute("position", new BufferAttribute(new Float32Array(corners.flat()), 3));
  shape.computeVertexNormals();
  return shape;
}
