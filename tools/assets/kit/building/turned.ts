import { LatheGeometry, TorusGeometry, Vector2 } from "three";
import { meshOf, placed, shaded, tube } from "../mesh";
import type { Point } from "../vectors";
import type { Structure } from "./structure";

/** A round pole: spars, masts, oars. */
export function pole<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  from: Point,
  to: Point,
  radius: number,
  end = radius,
  sides = 5,
  shade = 0.45,
): void {
  structure.add(
    material,
    shaded(tube([from, to], [radius, end], sides), (_, [x, up]) => shade + 0.18 * up + 0.12 * x),
  );
}

interface RingLook {
  turned?: Point;
  round?: number;
  sides?: number;
  shade?: number;
}

/** A ring that lies flat, or stands with `turned`: coiled rope, life belts, tyres. */
export function ring<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  at: Point,
  radius: number,
  thickness: number,
  { turned = [Math.PI / 2, 0, 0], round = 10, sides = 4, shade = 0.5 }: RingLook = {},
): void {
  structure.add(
    material,
    shaded(
      meshOf(new TorusGeometry(radius, thickness, sides, round), placed({ at, turned })),
      (_, [, up]) => shade + 0.2 * up,
    ),
  );
}

/** Whatever is turned on a lathe: fenders, buckets, buoys. */
export function turned<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  profile: readonly (readonly [radius: number, y: number])[],
  at: Point,
  round = 8,
  shade = 0.45,
  tilt: Point = [0, 0, 0],
): void {
  const lathe = new LatheGeometry(
    profile.map(([radius, y]) => new Vector2(radius, y)),
    round,
  );
  structure.add(
    material,
    shaded(meshOf(lathe, placed({ at, turned: tilt })), (_, [x, up]) => shade + 0.2 * up + 0.1 * x),
  );
}
