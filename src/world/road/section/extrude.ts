import { BufferAttribute, BufferGeometry } from "three";
import type { RoutePath, RoutePoint } from "../../records";
import type { Profile } from "./profiles";

/** Where a section's positions and texture coordinates count from: world places and long roads are too large for a graphics card's short numbers. */
export interface SectionStart {
  x: number;
  z: number;
  /** Route distance at which texture coordinates are 0. */
  uvM: number;
}

/** A whole number of repeats of every texture along the road. */
const uvRestartM = 15_840;

export function sectionStart(route: RoutePath, from: number): SectionStart {
  const { x, z } = route.pointAt(from);
  return { x, z, uvM: Math.floor(from / uvRestartM) * uvRestartM };
}

export interface StripOptions {
  /** Metres between stations, at most. */
  step: number;
  /** Metres of road in one repeat of the texture. */
  vScale: number;
  /** Metres across in one repeat; without it the texture fits the profile once. */
  uMeters?: number;
  /** The strip then stands on this ground instead of the road's altitude. */
  ground?: (x: number, z: number) => number;
  /** Turns the texture, so that its u runs along the road. */
  alongU?: boolean;
  /** Moves a vertex from where the profile puts it. */
  move?: (vertex: StripVertex) => void;
}

/** A vertex on its way into a strip: where it stands in the world, and which point of the profile it is at which route distance. */
export interface StripVertex {
  x: number;
  y: number;
  z: number;
  lat: number;
  h: number;
  distanceM: number;
}

const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

/** Route distances of a strip's stations. */
export function stationsOf(a: number, b: number, step: number): number[] {
  const pieces = Math.max(1, Math.ceil((b - a) / step));
  return Array.from({ length: pieces + 1 }, (_, k) => a + (b - a) * k / pieces);
}

/** A strip along the road with the given cut. Its vertices stand station by station. */
export function extrudeAlongRoute(route: RoutePath, a: number, b: number, profile: Profile, options: StripOptions, start: SectionStart): BufferGeometry {
  const { step, vScale, uMeters, ground, alongU = false, move } = options;
  const stations = stationsOf(a, b, step);
  const across = profile.length;
  let length = 0;
  const us = profile.map(([lat, h], j) => j === 0 ? 0 : length += Math.hypot(lat - profile[j - 1][0], h - profile[j - 1][1]));
  const position = new Float32Array(3 * stations.length * across);
  const uv = new Float32Array(2 * stations.length * across);
  const index: number[] = [];
  const moved: StripVertex = { x: 0, y: 0, z: 0, lat: 0, h: 0, distanceM: 0 };
  stations.forEach((d, k) => {
    const { x, z, dirX, dirZ, alt } = route.pointAt(d, point);
    const along = (d - start.uvM) / vScale;
    profile.forEach(([lat, h], j) => {
      const vertex = k * across + j;
      moved.x = x - dirZ * lat;
      moved.z = z + dirX * lat;
      moved.y = (ground ? ground(moved.x, moved.z) : alt) + h;
      moved.lat = lat;
      moved.h = h;
      moved.distanceM = d;
      move?.(moved);
      position.set([moved.x - start.x, moved.y, moved.z - start.z], 3 * vertex);
      const u = us[j] / (uMeters ?? length);
      uv.set(alongU ? [along, u] : [u, along], 2 * vertex);
      if (k === 0 || j === 0) return;
      const before = vertex - across;
      index.push(before - 1, before, vertex, before - 1, vertex, vertex - 1);
    });
  });
  const geometry = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(position, 3))
    .setAttribute("uv", new BufferAttribute(uv, 2))
    .setIndex(index);
  geometry.computeVertexNormals();
  return geometry;
}
