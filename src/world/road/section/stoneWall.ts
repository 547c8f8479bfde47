import { BufferAttribute, BufferGeometry } from "three";
import type { RoutePath, RoutePoint } from "../../records";
import { newIndex } from "../../mesh/joinGeometries";
import { hash3 } from "../../space/random";
import type { SectionStart } from "./extrude";
import type { Profile } from "./profiles";

const repeatM = 3;
/** Of a stone in the top row. */
const [shortestM, longestM] = [0.4, 0.95];

const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

/**
 * A wall along the road that is closed at both ends. Each stone of its top row has its own length and height. The profile has four points:
 * from its foot over the top to the other foot. With `ground` the wall stands on that, instead of on the road's altitude.
 */
export function stoneWall(route: RoutePath, a: number, b: number, profile: Profile, start: SectionStart, ground?: (x: number, z: number) => number): BufferGeometry {
  const joints = jointsBetween(a, b);
  const stones = joints.length - 1;
  const [foot, top] = [profile[0][1], profile[1][1]];
  // Where stone k begins and ends. Beyond the ends there is only the ground.
  const topAt = (k: number, end: 0 | 1) => k < 0 || k >= stones ? foot
    : top + 0.11 * (hash3(k, Math.floor(a), 931) - 0.5) + (end - 0.5) * 0.06 * (hash3(k, Math.floor(a), 932) - 0.5);

  const faces = 4 * stones + 1;
  const position = new Float32Array(12 * faces);
  const normal = new Float32Array(12 * faces);
  const uv = new Float32Array(8 * faces);
  const index = newIndex(4 * faces, 6 * faces);
  const frames = joints.map((d) => {
    const { x, z, dirX, dirZ, alt } = route.pointAt(d, point);
    const middle = (profile[0][0] + profile[3][0]) / 2;
    return { x: x - start.x, z: z - start.z, dirX, dirZ, y: ground ? ground(x - dirZ * middle, z + dirX * middle) : alt };
  });
  let vertex = 0;
  const add = (joint: number, lat: number, h: number, u: number, v: number) => {
    const { x, y, z, dirX, dirZ } = frames[joint];
    position.set([x - dirZ * lat, y + h, z + dirX * lat], 3 * vertex);
    uv.set([u / repeatM, v / repeatM], 2 * vertex++);
  };
  const close = () => {
    const first = vertex - 4;
    const [x, y, z] = faceNormal(position, 3 * first);
    for (let i = first; i < vertex; i++) normal.set([x, y, z], 3 * i);
    index.set([first, first + 1, first + 2, first, first + 2, first + 3], 1.5 * first);
  };

  for (let k = 0; k < stones; k++) {
    for (let j = 0; j < 3; j++) {
      for (const [end, point] of [[0, j], [0, j + 1], [1, j + 1], [1, j]] as const) {
        const lat = profile[point][0];
        const h = profile[point][1] === foot ? foot : topAt(k, end);
        // Upright faces show their height, the top its depth.
        add(k + end, lat, h, joints[k + end] - start.uvM, j === 1 ? lat : h);
      }
      close();
    }
  }
  // Between two stones one sees the side of the higher one, and at the ends the whole wall.
  for (let k = 0; k <= stones; k++) {
    const [before, after] = [topAt(k - 1, 1), topAt(k, 0)];
    const [near, far] = after > before ? [profile[3][0], profile[0][0]] : [profile[0][0], profile[3][0]];
    const [low, high] = [Math.min(before, after), Math.max(before, after)];
    add(k, near, low, near, low);
    add(k, near, high, near, high);
    add(k, far, high, far, high);
    add(k, far, low, far, low);
    close();
  }
  return new BufferGeometry()
    .setAttribute("position", new BufferAttribute(position, 3))
    .setAttribute("normal", new BufferAttribute(normal, 3))
    .setAttribute("uv", new BufferAttribute(uv, 2))
    .setIndex(new BufferAttribute(index, 1));
}

function jointsBetween(a: number, b: number): number[] {
  const joints = [a];
  for (let k = 0, d = a; ; k++) {
    d += shortestM + (longestM - shortestM) * hash3(k, Math.floor(a), 930);
    if (d > b - shortestM) return [...joints, b];
    joints.push(d);
  }
}

/** Of four corners that follow each other; also holds where two of them fall together. */
function faceNormal(position: Float32Array, at: number): [number, number, number] {
  const diagonal = (from: number) => [0, 1, 2].map((i) => position[at + 3 * from + 6 + i] - position[at + 3 * from + i]);
  const [[ax, ay, az], [bx, by, bz]] = [diagonal(0), diagonal(1)];
  const [x, y, z] = [ay * bz - az * by, az * bx - ax * bz, ax * by - ay * bx];
  const length = Math.hypot(x, y, z) || 1;
  return [x / length, y / length, z / length];
}
