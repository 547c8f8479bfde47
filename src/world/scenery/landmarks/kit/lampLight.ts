import { BufferAttribute, BufferGeometry, Mesh } from "three";
import type { Point } from "../../../mesh/polygons";
import { landmarkMaterials } from "./landmarkMaterials";

export interface Lamp {
  at: Point;
  /** Where it has faded to half. */
  reachM: number;
  brightness: number;
}

/** It lies that far before the faces it lights. */
const aboveM = 0.02;
const darkest = 0.02;

/** What lamps light up at night, as a film of light over a model's faces. Large faces need corners in between. */
export function lampLight(name: string, model: BufferGeometry, lamps: readonly Lamp[]): Mesh {
  const { position, normal, color } = model.attributes;
  const [positions, colours]: number[][] = [[], []];
  const lightAt = (i: number): number => {
    let light = 0;
    for (const { at: [x, y, z], reachM, brightness } of lamps) {
      const [dx, dy, dz] = [x - position.getX(i), y - position.getY(i), z - position.getZ(i)];
      const far = Math.hypot(dx, dy, dz);
      const facing = (dx * normal.getX(i) + dy * normal.getY(i) + dz * normal.getZ(i)) / far;
      if (facing > 0) light += brightness * facing / (1 + (far / reachM) ** 2);
    }
    return light;
  };
  for (let first = 0; first < position.count; first += 3) {
    const corners = [first, first + 1, first + 2];
    const lights = corners.map(lightAt);
    if (Math.max(...lights) < darkest) continue;
    corners.forEach((i, corner) => {
      positions.push(position.getX(i) + aboveM * normal.getX(i), position.getY(i) + aboveM * normal.getY(i), position.getZ(i) + aboveM * normal.getZ(i));
      colours.push(lights[corner] * color.getX(i), lights[corner] * color.getY(i), lights[corner] * color.getZ(i));
    });
  }
  const geometry = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(new Float32Array(positions), 3))
    .setAttribute("color", new BufferAttribute(new Float32Array(colours), 3));
  return Object.assign(new Mesh(geometry, landmarkMaterials().beam), { name: `${name}-lampenschein`, matrixAutoUpdate: false });
}
