import type { BufferGeometry } from "three";
import type { Point } from "../../../mesh/polygons";
import { boxFaces } from "../../../mesh/solids";
import { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";

const white = 0xf2f2ee;
const red = 0xc8202c;
const glass = 0x26323c;
const carApartM = 10.2;

/** Three cars, 31.6 m long along x. */
export function makeTramGeometry(): BufferGeometry {
  const to = new ColorMeshBuilder();
  for (const x of [-carApartM, 0, carApartM]) addTramCar(to.frame(x));
  addTramCab(to.frame(carApartM));
  addTramCab(to.frame(-carApartM, 0, 0, Math.PI));
  to.frame();
  for (const x of [-carApartM / 2, carApartM / 2]) to.box(x - 0.3, 0.5, -1.1, x + 0.3, 3, 1.1, 0x3a3e42);
  return to.toGeometry(false);
}

export function addTramCar(to: ColorMeshBuilder): void {
  to.box(-4.9, 0.35, -1.3, 4.9, 3.25, 1.3, white, { top: 0xc9ccce });
  to.box(-4.93, 0.35, -1.33, 4.93, 0.85, 1.33, red);
  to.box(-4.6, 1.35, -1.33, 4.6, 2.55, 1.33, glass);
  for (const x of [-2.4, 1.6]) {
    for (const z of [-1.345, 1.345]) to.box(x - 0.65, 0.4, z - 0.03, x + 0.65, 2.6, z + 0.03, 0x3b4650);
  }
  to.box(-4.93, 2.62, -1.33, 4.93, 2.78, 1.33, red);
  to.box(-3, 3.25, -0.8, 3, 3.55, 0.8, 0x9ca2a6);
  for (const x of [-3.2, 3.2]) to.box(x - 0.9, 0.05, -1, x + 0.9, 0.4, 1, 0x2c2f33);
}

/** Adds the nose at the front of a tram's first or last car. */
export function addTramCab(to: ColorMeshBuilder): void {
  const low: readonly [Point, Point] = [
    [4.9, 0.35, 1.3],
    [5.6, 0.45, 1.15],
  ];
  const high: readonly [Point, Point] = [
    [4.9, 3.25, 1.3],
    [5.4, 3.1, 1.1],
  ];
  const corners = [0, 1, 2, 3, 4, 5, 6, 7].map((k): Point => {
    const [x, y, z] = (k & 2 ? high : low)[k & 1];
    return [x, y, k & 4 ? z : -z];
  });
  to.hull(corners, boxFaces, white);
  const upright = (
    foot: readonly [x: number, y: number],
    head: readonly [x: number, y: number],
    z: number,
  ): Point[] => [
    [...foot, -z],
    [...foot, z],
    [...head, z],
    [...head, -z],
  ];
  to.panel(upright([5.52, 1.5], [5.43, 2.8], 1), glass, [1, 0.07, 0]);
  to.panel(upright([5.61, 0.5], [5.58, 0.95], 1.1), red, [1, 0.07, 0]);
}
