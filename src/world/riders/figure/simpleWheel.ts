import { CylinderGeometry, TorusGeometry, Vector3 } from "three";
import { cylinderBetween } from "../bikes/tubes";
import type { Piece } from "./jointedShape";

/** A wheel that turns about X. */
export function simpleWheel(): Piece[] {
  const ring = (radius: number, tube: number, sides: number) =>
    new TorusGeometry(radius, tube, sides, 40).rotateY(Math.PI / 2);
  const onHub = (radius: number, angle: number, x: number) =>
    new Vector3(x, radius * Math.cos(angle), radius * Math.sin(angle));
  const spokes = Array.from({ length: 20 }, (_, k): Piece => {
    const angle = (k / 20) * 2 * Math.PI;
    return {
      geometry: cylinderBetween(
        onHub(0.02, angle + 0.15, k % 2 ? -0.035 : 0.035),
        onHub(0.296, angle, 0),
        0.0022,
        0.0022,
        3,
      ),
      paint: 0xb9bec4,
      isShiny: true,
    };
  });
  return [
    { geometry: ring(0.323, 0.014, 8), paint: 0x1b1c1f },
    { geometry: ring(0.302, 0.011, 6), paint: 0x2a2d33, isShiny: true },
    {
      geometry: new CylinderGeometry(0.306, 0.306, 0.022, 40, 1, true).rotateZ(Math.PI / 2),
      paint: 0x34383f,
      isShiny: true,
    },
    { geometry: new CylinderGeometry(0.022, 0.022, 0.1, 10).rotateZ(Math.PI / 2), paint: 0x9ea4ab, isShiny: true },
    ...spokes,
  ];
}
