import { plus, type Point, times } from "../../kit/vectors";
import { Camera } from "./camera";
import type { Spot } from "./paint";
import { Plate, type Thing } from "./plate";

export interface ShadowArea {
  at: Point;
  radiusM: number;
}

/**
 * Distance in metres of the sun: so far away that its rays are as good as parallel, and near enough for exact depths.
 */
const sunM = 4000;
const sizePx = 2048;

interface Seen {
  plate: Plate;
  pixelM: number;
}

/** Shadow maps: pictures of a scene as the sun sees it. */
export class Shadows {
  readonly #areas: readonly Seen[];
  readonly #ground: Seen;

  constructor(areas: readonly ShadowArea[], sun: Point, things: readonly Thing[]) {
    const see = ({ at, radiusM }: ShadowArea, seen: readonly Thing[]): Seen => {
      const view = { at: plus(at, times(sun, sunM)), to: at, fovDegrees: (Math.atan(radiusM / sunM) * 360) / Math.PI };
      const plate = new Plate(new Camera(view, sizePx, sizePx), true);
      for (const thing of seen) plate.add(thing);
      return { plate, pixelM: (2 * radiusM) / sizePx };
    };
    const standing = things.filter(({ paint }) => !paint.isGround);
    this.#areas = areas.map((area) => see(area, standing));
    this.#ground = see(
      areas[areas.length - 1],
      things.filter(({ paint }) => paint.isGround),
    );
  }

  /** Returns 0 for a place in the shade, 1 in the sun, and a share at the edge of a shadow. */
  lightAt(spot: Readonly<Spot>, normal: Point, towards: number): number {
    const light = openShare(this.#ground, spot, normal, towards) ?? 1;
    if (light === 0) return 0;
    for (const area of this.#areas) {
      const open = openShare(area, spot, normal, towards);
      if (open !== undefined) return open * light;
    }
    return light;
  }
}

function openShare(
  { plate: { camera, nearness }, pixelM }: Seen,
  { x, y, z }: Readonly<Spot>,
  [nx, ny, nz]: Point,
  towards: number,
): number | undefined {
  const out = 1.5 * pixelM;
  // How much nearer to the sun a surface must be to throw a shadow here. Where light only grazes, one pixel of the
  // shadow map covers much ground.
  const slack = pixelM * (1 + 1.8 / Math.max(0.12, towards));
  const [column, row, depth] = camera.project([x + nx * out, y + ny * out, z + nz * out]);
  if (!(column > 2 && row > 2 && column < sizePx - 2 && row < sizePx - 2)) return undefined;
  let open = 0;
  for (let i = 0; i < 4; i++) {
    const pixel = Math.floor(row + (i >> 1) - 0.5) * sizePx + Math.floor(column + (i & 1) - 0.5);
    if (nearness[pixel] < 1 / (depth - slack)) open++;
  }
  return open / 4;
}
