import type { Chance } from "../chance";
import { addVertex, type Mesh } from "../mesh";
import { plus, type Point, times, unit } from "../vectors";

/** Name of the material whose triangles the program rounds into cushions. */
export const snowCushionMaterial = "schnee_polster";

/** Least height in metres of snow and twigs: what would hang lower lies on the ground. */
export const lowestM = 0.05;

interface Cushion {
  at: Point;
  /** Direction in which the snow slides down, and how steeply, in radians. */
  heading: number;
  steep: number;
  sizeM: number;
  shade: number;
}

/** Adds a cushion of snow on a bough. */
export function addSnowCushion(snow: Mesh, draw: Chance, { at, heading, steep, sizeM, shade }: Cushion): void {
  const [cos, sin] = [Math.cos(heading), Math.sin(heading)];
  const ahead: Point = [cos * Math.cos(steep), -Math.sin(steep), sin * Math.cos(steep)];
  const across: Point = [-sin, draw.between(-0.25, 0.25), cos];
  const facing = unit([0.6 * cos, 0.8, 0.6 * sin]);
  const corner = (far: number, side: number) => {
    const [x, y, z] = plus(at, plus(times(ahead, far * sizeM), times(across, side * sizeM)));
    return addVertex(snow, [x, Math.max(lowestM, y), z], facing, Math.min(1, shade - 0.2 * far));
  };
  snow.indices.push(corner(0.62, 0), corner(-0.4, -0.75), corner(-0.4, 0.75));
}
