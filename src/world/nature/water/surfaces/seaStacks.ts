import {
  BufferAttribute,
  BufferGeometry,
  CylinderGeometry,
  type IUniform,
  InstancedMesh,
  Matrix4,
  MeshStandardMaterial,
  Quaternion,
  Vector3,
} from "three";
import { lerp } from "../../../../core/easing";
import { clamp } from "../../../../core/numbers";
import type { CoastProfile, WorldLayout } from "../../../records";
import { hash3 } from "../../../space/random";
import { addCliffRock } from "../shading/cliffRock";
import { stackFoamMaterial } from "../shading/stackFoam";

/** Seed for the places of the rocks, and for the one shape that all of them have. */
const stackSeed = (worldSeed: number) => worldSeed + 71;

const everyM = 240;
/** Rocks stand off cliffs of at least this height, where the sea is near. */
const cliffM = 20;
const widestM = 600;
/** Least depth of the sea around a rock, and how far below the surface the rock itself reaches, in metres. */
const deepM = 1.5;
const footM = 6;
const up = new Vector3(0, 1, 0);

export interface SeaStack {
  x: number;
  z: number;
  radius: number;
  height: number;
  yaw: number;
  flat: number;
}

type Coast = Pick<WorldLayout, "route" | "field" | "def">;

/** Chooses where rocks stand in the sea: always the same places for the same world. */
export function seaStackSites(
  { route, field, def: { seed } }: Coast,
  { side, level, extra }: CoastProfile,
): SeaStack[] {
  const { count, ds, xs, zs, alts } = route;
  const chance = stackSeed(seed);
  const step = Math.max(1, Math.round(everyM / ds));
  const isDeep = (x: number, z: number) => field.heightAt(x, z) <= level - deepM;
  const stacks: SeaStack[] = [];
  for (let i = 0, tried = 0; i < count; i += step, tried++) {
    const cliff = alts[i] - level;
    if (cliff < cliffM || extra[i] > widestM || hash3(tried, 1, chance) > 0.6) continue;
    const [from, to] = [Math.max(0, i - 1), Math.min(count - 1, i + 1)];
    const length = Math.hypot(xs[to] - xs[from], zs[to] - zs[from]) || 1;
    const awayM = side * (field.flatR + 8 + extra[i] + 35 + 140 * hash3(tried, 2, chance));
    const x = xs[i] - ((zs[to] - zs[from]) / length) * awayM;
    const z = zs[i] + ((xs[to] - xs[from]) / length) * awayM;
    const radius = 7 + 10 * hash3(tried, 3, chance);
    const around = [1, 2, 3, 4].map((k) => k * 0.4 * Math.PI);
    if (
      !isDeep(x, z) ||
      !around.every((angle) => isDeep(x + 1.6 * radius * Math.cos(angle), z + 1.6 * radius * Math.sin(angle)))
    )
      continue;
    stacks.push({
      x,
      z,
      radius,
      height: cliff * (0.55 + 0.55 * hash3(tried, 4, chance)) + footM,
      yaw: 2 * Math.PI * hash3(tried, 5, chance),
      flat: 0.7 + 0.3 * hash3(tried, 6, chance),
    });
  }
  return stacks;
}

const sides = 24;
const layers = 16;
/** Layer of the column at which most rocks meet the water's surface. */
const waterLayer = 3;
/**
 * Shoulders where a flank has broken off: height at which each begins, and share of the column's width that is missing
 * above it.
 */
const shoulders = [
  [0.55, 0.42],
  [0.83, 0.35],
] as const;

/**
 * Builds a rock column, 1 m in radius at its foot and 1 m high: upright walls between joints, below a nearly level top
 * that birds have whitened. Waves have cut its foot, and one flank after another has broken off and left a shoulder.
 * Its beds, cracks and grass are up to the material.
 */
export function seaStackGeometry(seed: number): BufferGeometry {
  const column = new CylinderGeometry(0.35, 1, 1, sides, layers).translate(0, 0.5, 0);
  const { position } = column.attributes;
  const colors = new Float32Array(3 * position.count);
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    // Found by the angle and not by the index, so that vertices which share a place stay together.
    const side = Math.round((Math.atan2(z, x) / (2 * Math.PI)) * sides + sides) % sides;
    const out = columnWidth(side, Math.round(y * layers), seed) / (1 - 0.65 * y);
    const isRim = y > 0.99 && (x !== 0 || z !== 0);
    position.setXYZ(i, x * out, isRim ? y - 0.05 * hash3(side, 10, seed) : y, z * out);
    const birds = 0.6 * clamp(3.2 * (y - 0.78) + 1.3 * hash3(side, 9, seed) - 0.75, 0, 1);
    colors.set([1 + 0.25 * birds, 1 + 0.3 * birds, 1 + 0.35 * birds], 3 * i);
  }
  column.computeVertexNormals();
  return column.setAttribute("color", new BufferAttribute(colors, 3));
}

/** Distance from the column's axis to its face, on one side and at one layer. */
function columnWidth(side: number, layer: number, seed: number): number {
  const y = layer / layers;
  const joint = Math.min(0, hash3(side, 8, seed) - 0.3);
  const bed = hash3(Math.floor(layer / 2), 7, seed) - 0.5;
  return (
    brokenFlank(side, y, seed) +
    0.3 * between((side * 8) / sides, 2 * y, seed) +
    0.4 * joint * (1 - 0.5 * y) +
    0.1 * bed
  );
}

/**
 * How wide the column is on one side. Above each shoulder, the broken half is narrower and only the other keeps its
 * full width.
 */
function brokenFlank(side: number, y: number, seed: number): number {
  const whole = y < 0.14 ? lerp(1, 0.85, y / 0.14) : lerp(0.85, 0.7, (y - 0.14) / 0.86);
  return shoulders.reduce((width, [from, share], k) => {
    const facing = Math.cos((side / sides - hash3(k, 12, seed)) * 2 * Math.PI);
    return y > from && facing > 0 ? width * (1 - share * Math.sqrt(facing)) : width;
  }, whole);
}

/**
 * Smooth noise from −0.5 to 0.5, interpolated between whole numbers. Sides 0 and 8 are the same, so that it closes
 * around the column.
 */
function between(side: number, step: number, seed: number): number {
  const [s, t] = [Math.floor(side), Math.floor(step)];
  const at = (a: number, b: number) => hash3(a % 8, b, seed) - 0.5;
  return lerp(lerp(at(s, t), at(s + 1, t), side - s), lerp(at(s, t + 1), at(s + 1, t + 1), side - s), step - t);
}

export function buildSeaStacks(world: Coast & Pick<WorldLayout, "theme">, coast: CoastProfile): SeaStacks | undefined {
  const sites = seaStackSites(world, coast);
  return sites.length > 0
    ? raiseStacks(sites, { level: coast.level, rock: world.theme.ground.rock, seed: stackSeed(world.def.seed) })
    : undefined;
}

export type SeaStacks = InstancedMesh<BufferGeometry, MeshStandardMaterial>;

/** Puts a rock at each site. All are one instanced mesh, drawn in one call. */
export function raiseStacks(
  sites: readonly SeaStack[],
  { level, rock, seed }: { level: number; rock: number; seed: number },
): SeaStacks {
  const material = addCliffRock(new MeshStandardMaterial({ color: rock, roughness: 0.95, vertexColors: true }), {
    seaY: level,
  });
  const stacks = Object.assign(new InstancedMesh(seaStackGeometry(seed), material, sites.length), {
    name: "sea-stacks",
    castShadow: true,
    receiveShadow: true,
  });
  const [place, turn, size, matrix] = [new Vector3(), new Quaternion(), new Vector3(), new Matrix4()];
  for (const [i, { x, z, radius, height, yaw, flat }] of sites.entries()) {
    place.set(x, level - footM, z);
    stacks.setMatrixAt(
      i,
      matrix.compose(place, turn.setFromAxisAngle(up, yaw), size.set(radius, height, flat * radius)),
    );
  }
  stacks.computeBoundingSphere();
  return stacks;
}

/** Distances of the foam's rings from the rock's face, in radii of the rock. The first lies inside the rock. */
const foamRings = [-0.3, 0, 0.3, 0.7, 1.2];
const foamSides = 3 * sides;

/** White water around the foot of each rock. `time` is that of the sea, in seconds. */
export function foamAround(stacks: SeaStacks, level: number, worldSeed: number, time: IUniform<number>): SeaStacks {
  const [position, color, index]: number[][] = [[], [], []];
  const widths = Array.from({ length: sides }, (_, side) => columnWidth(side, waterLayer, stackSeed(worldSeed)));
  for (const [ring, beyond] of foamRings.entries()) {
    for (let k = 0; k < foamSides; k++) {
      const [angle, side] = [(k / foamSides) * 2 * Math.PI, (k / foamSides) * sides];
      const out = lerp(widths[Math.floor(side)], widths[Math.ceil(side) % sides], side % 1) + beyond;
      position.push(Math.cos(angle) * out, 0, Math.sin(angle) * out);
      color.push(1, 1, 1, 1 - Math.max(0, beyond) / foamRings.at(-1)!);
      if (ring === 0) continue;
      const [a, b] = [(ring - 1) * foamSides, ring * foamSides];
      const next = (k + 1) % foamSides;
      index.push(a + k, b + next, b + k, a + k, a + next, b + next);
    }
  }
  const shape = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(new Float32Array(position), 3))
    .setAttribute("normal", new BufferAttribute(new Float32Array(position.map((_, i) => (i % 3 === 1 ? 1 : 0))), 3))
    .setAttribute("color", new BufferAttribute(new Float32Array(color), 4))
    .setIndex(index);
  const foam = Object.assign(new InstancedMesh(shape, stackFoamMaterial(time), stacks.count), {
    name: "sea-stack-foam",
    receiveShadow: true,
  });
  const [place, turn, size, matrix] = [new Vector3(), new Quaternion(), new Vector3(), new Matrix4()];
  for (let i = 0; i < stacks.count; i++) {
    stacks.getMatrixAt(i, matrix);
    matrix.decompose(place, turn, size);
    foam.setMatrixAt(i, matrix.compose(place.setY(level + 0.1), turn, size));
  }
  foam.computeBoundingSphere();
  return foam;
}
