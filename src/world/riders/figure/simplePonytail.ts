import { CatmullRomCurve3, SphereGeometry, TorusGeometry, Vector3 } from "three";
import type { Piece } from "./jointedShape";
import { curveTube } from "./limbs";

/** Hair that shows below the helmet, tied at the back of the head. */
export function simplePonytail(head: Vector3): Piece[] {
  const at = (x: number, y: number, z: number) => new Vector3(x, y, z).add(head);
  const tail = new CatmullRomCurve3([
    at(0, -0.04, -0.085),
    at(0, -0.052, -0.1),
    at(0, -0.075, -0.145),
    at(0, -0.13, -0.17),
    at(0, -0.2, -0.172),
    at(0, -0.28, -0.155),
  ]);
  const tie = new TorusGeometry(0.027, 0.0065, 6, 14)
    .rotateX(Math.PI / 2 - 0.7)
    .translate(...at(0, -0.06, -0.122).toArray());
  const cap = new SphereGeometry(1, 18, 10, Math.PI, Math.PI, 0.3 * Math.PI, 0.45 * Math.PI)
    .scale(0.088, 0.095, 0.112)
    .translate(...at(0, -0.01, -0.006).toArray());
  return [
    { geometry: curveTube(tail, 18, 0.032, 0.012, 10), paint: "hair" },
    { geometry: cap, paint: "hair" },
    { geometry: tie, paint: 0x1b1d22 },
  ];
}
