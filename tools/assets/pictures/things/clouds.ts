import { IcosahedronGeometry } from "three";
import { type LinearColour, linearColour } from "../../../../src/core/colour";
import { chance } from "../../kit/chance";
import { joined, meshOf, placed } from "../../kit/mesh";
import type { Point } from "../../kit/vectors";
import type { Thing } from "../draw/plate";
import type { Paint } from "../draw/paint";

/**
 * Fair-weather clouds with level undersides. `places` are in degrees: azimuth from +Z towards +X, elevation above the
 * horizon, and width.
 */
export function clouds(
  seed: string,
  places: readonly (readonly [azimuth: number, elevation: number, width: number])[],
  colour: number,
): Thing[] {
  const draw = chance(seed);
  const paint: Paint = {
    colour: linearColour(colour).map((part) => part * 1.3) as LinearColour,
    isSoft: true,
    isShadowless: true,
    haze: 0.35,
  };
  const away = 9000;
  return places.map(([azimuth, elevation, degrees]) => {
    const angle = (azimuth * Math.PI) / 180;
    const width = (away * degrees * Math.PI) / 180;
    const count = 13;
    const balls = Array.from({ length: count }, (_, i) => {
      const along = ((i + 0.5) / count) * 2 - 1;
      const radius = width * (0.05 + 0.11 * (1 - along * along) * draw.between(0.55, 1.1));
      return meshOf(
        new IcosahedronGeometry(radius, 5),
        placed({ at: [along * width * 0.46, radius * draw.between(0.25, 0.5), draw.between(-0.06, 0.06) * width] }),
      );
    });
    const mesh = joined(...balls);
    // Clouds are flat below.
    const positions = mesh.positions.map((value, i) => (i % 3 === 1 && value < 0 ? value * 0.12 : value));
    const at: Point = [Math.sin(angle) * away, Math.tan((elevation * Math.PI) / 180) * away, Math.cos(angle) * away];
    return { mesh: { ...mesh, positions }, paint, place: placed({ at, turned: [0, angle, 0] }) };
  });
}
