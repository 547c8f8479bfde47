import type { BufferGeometry } from "three";
import type { Point } from "../../../mesh/polygons";
import { boxFaces } from "../../../mesh/solids";
import { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";

/** Placeholder colours, which the people's material replaces with those of each person. */
export const personKeys = { shirt: 0xff00ff, trousers: 0x00ffff, skin: 0xffff00, hair: 0x0000ff } as const;
export const shoeColor = 0x2a2a2c;

export const shirtColors = [
  0xc0392b, 0x2e86c1, 0xf4d03f, 0x27ae60, 0xf2f2f2, 0x1c2833, 0x8e44ad, 0xe67e22, 0x7f8c8d, 0xd35400, 0x16a085,
  0xe9e2d0, 0x34495e, 0xe8a1b0, 0x6d8b3a, 0x9c2f4a,
] as const;

/** Lower or upper end of a torso: its height, half of its width and depth, and how far it is moved forward. */
export interface BodyEnd {
  y: number;
  w: number;
  d: number;
  z?: number;
}

export function addTorsoHull(to: ColorMeshBuilder, bottom: BodyEnd, top: BodyEnd, hex: number): void {
  const corners = [0, 1, 2, 3, 4, 5, 6, 7].map((k): Point => {
    const { y, w, d, z = 0 } = k & 2 ? top : bottom;
    return [k & 1 ? w : -w, y, z + (k & 4 ? d : -d)];
  });
  to.hull(corners, boxFaces, hex);
}

export function addHead(
  to: ColorMeshBuilder,
  y: number,
  z = 0,
  skin: number = personKeys.skin,
  hair: number = personKeys.hair,
): void {
  to.box(-0.045, y - 0.1, z - 0.04, 0.045, y + 0.02, z + 0.04, skin);
  to.ring(0, z, y, y + 0.21, 0.095, 0.09, 6, skin);
  to.ring(0, z - 0.012, y + 0.15, y + 0.27, 0.108, 0.05, 6, hair);
}

const sides = [-1, 1] as const;
/** Range along x between an inner and an outer edge, on one side of the body. */
const across = (side: -1 | 1, inner: number, outer: number): readonly [from: number, to: number] =>
  side < 0 ? [-outer, -inner] : [inner, outer];

/** Builds somebody who stands and looks along z. */
export function makePersonGeometry(coat: boolean): BufferGeometry {
  const to = new ColorMeshBuilder();
  const { shirt, trousers, skin } = personKeys;
  for (const side of sides) {
    const [shoe0, shoe1] = across(side, 0.025, 0.16);
    to.box(shoe0, 0, -0.07, shoe1, 0.07, 0.15, shoeColor);
    const [leg0, leg1] = across(side, 0.03, 0.15);
    to.box(leg0, 0.07, -0.075, leg1, coat ? 0.6 : 0.88, 0.065, coat ? skin : trousers);
    to.beam([0.235 * side, 1.42, 0], [0.27 * side, 1.02, 0.03], 0.09, 0.1, shirt);
    to.beam([0.27 * side, 1.02, 0.03], [0.26 * side, 0.84, 0.06], 0.075, 0.08, skin);
  }
  if (coat) addTorsoHull(to, { y: 0.55, w: 0.22, d: 0.13 }, { y: 1.46, w: 0.21, d: 0.11 }, shirt);
  else addTorsoHull(to, { y: 0.86, w: 0.17, d: 0.1 }, { y: 1.46, w: 0.215, d: 0.11 }, shirt);
  addHead(to, 1.5);
  return to.toGeometry(false);
}

/** Builds somebody on a bench whose seat is 0.44 m high. */
export function makeSitterGeometry(): BufferGeometry {
  const to = new ColorMeshBuilder();
  const { shirt, trousers, skin } = personKeys;
  for (const side of sides) {
    const [thigh0, thigh1] = across(side, 0.03, 0.15);
    to.box(thigh0, 0.42, -0.05, thigh1, 0.56, 0.42, trousers);
    const [shin0, shin1] = across(side, 0.035, 0.145);
    to.box(shin0, 0.05, 0.3, shin1, 0.46, 0.42, trousers);
    const [shoe0, shoe1] = across(side, 0.025, 0.155);
    to.box(shoe0, 0, 0.3, shoe1, 0.07, 0.52, shoeColor);
    to.beam([0.235 * side, 1, -0.02], [0.25 * side, 0.72, 0.18], 0.09, 0.1, shirt);
    const [hand0, hand1] = across(side, 0.2, 0.3);
    to.box(hand0, 0.66, 0.16, hand1, 0.76, 0.32, skin);
  }
  addTorsoHull(to, { y: 0.46, w: 0.17, d: 0.11, z: -0.02 }, { y: 1.04, w: 0.215, d: 0.11, z: -0.04 }, shirt);
  addHead(to, 1.08, -0.04);
  return to.toGeometry(false);
}
