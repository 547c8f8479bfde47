import { BufferGeometry, CylinderGeometry, InstancedMesh, Matrix4, MeshStandardMaterial, Quaternion, Vector3 } from "three";
import type { CoastProfile, WorldLayout } from "../../../records";
import { hash3 } from "../../../space/random";

const everyM = 240;
/** Rocks stand off cliffs of at least this height, where the sea is near. */
const cliffM = 20;
const widestM = 600;
/** The sea bed lies at least so deep below each of them, and so far down they reach. */
const deepM = 1.5;
const footM = 6;
const up = new Vector3(0, 1, 0);

export interface SeaStack { x: number; z: number; radius: number; height: number; yaw: number; flat: number }

type Coast = Pick<WorldLayout, "route" | "field" | "def">;

/** Where rocks stand in the sea: the same for the same world. */
export function seaStackSites({ route, field, def: { seed } }: Coast, { side, level, extra }: CoastProfile): SeaStack[] {
  const { count, ds, xs, zs, alts } = route;
  const chance = seed + 71;
  const step = Math.max(1, Math.round(everyM / ds));
  const isDeep = (x: number, z: number) => field.heightAt(x, z) <= level - deepM;
  const stacks: SeaStack[] = [];
  for (let i = 0, tried = 0; i < count; i += step, tried++) {
    const cliff = alts[i] - level;
    if (cliff < cliffM || extra[i] > widestM || hash3(tried, 1, chance) > 0.6) continue;
    const [from, to] = [Math.max(0, i - 1), Math.min(count - 1, i + 1)];
    const length = Math.hypot(xs[to] - xs[from], zs[to] - zs[from]) || 1;
    const awayM = side * (field.flatR + 8 + extra[i] + 35 + 140 * hash3(tried, 2, chance));
    const x = xs[i] - (zs[to] - zs[from]) / length * awayM;
    const z = zs[i] + (xs[to] - xs[from]) / length * awayM;
    const radius = 7 + 10 * hash3(tried, 3, chance);
    const around = [1, 2, 3, 4].map((k) => k * 0.4 * Math.PI);
    if (!isDeep(x, z) || !around.every((angle) => isDeep(x + 1.6 * radius * Math.cos(angle), z + 1.6 * radius * Math.sin(angle)))) continue;
    stacks.push({
      x, z, radius, height: cliff * (0.55 + 0.55 * hash3(tried, 4, chance)) + footM,
      yaw: 2 * Math.PI * hash3(tried, 5, chance), flat: 0.7 + 0.3 * hash3(tried, 6, chance),
    });
  }
  return stacks;
}

/** A rock column, 1 m wide at its foot and 1 m high, with flat faces. */
export function seaStackGeometry(seed: number): BufferGeometry {
  const column = new CylinderGeometry(0.35, 1, 1, 8, 6).translate(0, 0.5, 0);
  const { position } = column.attributes;
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    // By the place and not by the index, so that corners which share a place stay together.
    const [turn, height] = [Math.round(20 * Math.atan2(z, x)), Math.round(50 * y)];
    const out = 1 + 0.6 * (hash3(turn, height, seed) - 0.5);
    const rise = y > 0.99 ? -0.22 * hash3(turn, height, seed + 2) : 0.08 * (hash3(turn, height, seed + 1) - 0.5);
    position.setXYZ(i, x * out, y + rise, z * out);
  }
  const faces = column.toNonIndexed();
  column.dispose();
  faces.computeVertexNormals();
  return faces;
}

export function buildSeaStacks(world: Coast & Pick<WorldLayout, "theme">, coast: CoastProfile): InstancedMesh<BufferGeometry, MeshStandardMaterial> | undefined {
  const sites = seaStackSites(world, coast);
  if (sites.length === 0) return undefined;
  const rock = new MeshStandardMaterial({ color: world.theme.ground.rock, roughness: 0.95, flatShading: true });
  const stacks = Object.assign(new InstancedMesh(seaStackGeometry(world.def.seed + 71), rock, sites.length), { name: "sea-stacks", castShadow: true, receiveShadow: true });
  const [place, turn, size, matrix] = [new Vector3(), new Quaternion(), new Vector3(), new Matrix4()];
  for (const [i, { x, z, radius, height, yaw, flat }] of sites.entries()) {
    place.set(x, coast.level - footM, z);
    stacks.setMatrixAt(i, matrix.compose(place, turn.setFromAxisAngle(up, yaw), size.set(radius, height, flat * radius)));
  }
  stacks.computeBoundingSphere();
  return stacks;
}
