import { BufferAttribute, BufferGeometry } from "three";
import type { RoutePath, RoutePoint } from "../../records";
import { newIndex } from "../../mesh/joinGeometries";
import type { Profile } from "./profiles";

/**
 * Where a section's positions and texture coordinates count from: those of a whole world are too large for a graphics
 * card's 32-bit numbers.
 */
export interface SectionStart {
  x: number;
  z: number;
  /** Route distance at which texture coordinates are 0. */
  uvM: number;
}

/**
 * Metres after which texture coordinates start again at 0: a whole number of repeats of every texture along the road.
 */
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
  /** Ground on which the strip stands, instead of at the road's altitude. */
  ground?: (x: number, z: number) => number;
  /** Turns the texture, so that its u runs along the road. */
  alongU?: boolean;
  /**
   * Moves a vertex from where the profile puts it. If it changes `lat`, texture coordinates follow, so that the texture
   * isn't stretched.
   */
  move?: (vertex: StripVertex) => void;
}

/**
 * A vertex on its way into a strip: where it stands in the world, and which point of the profile it is at which route
 * distance.
 */
export interface StripVertex {
  x: number;
  y: number;
  z: number;
  lat: number;
  h: number;
  distanceM: number;
  /** Direction of the road at that distance. */
  dirX: number;
  dirZ: number;
}

const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
const moved: StripVertex = { x: 0, y: 0, z: 0, lat: 0, h: 0, distanceM: 0, dirX: 0, dirZ: 0 };

function stationCount(a: number, b: number, step: number): number {
  return Math.max(1, Math.ceil((b - a) / step));
}

/** Route distances of a strip's stations, the places where it has a row of vertices. */
export function stationsOf(a: number, b: number, step: number): number[] {
  const pieces = stationCount(a, b, step);
  return Array.from({ length: pieces + 1 }, (_, k) => a + ((b - a) * k) / pieces);
}

/**
 * Builds a strip along the road with the given cross-section. Its vertices are ordered station by station: one for each
 * point of the profile, and two for each sharp corner.
 */
export function extrudeAlongRoute(
  route: RoutePath,
  a: number,
  b: number,
  profile: Profile,
  options: StripOptions,
  start: SectionStart,
): BufferGeometry {
  const { step, vScale, uMeters, ground, alongU = false, move } = options;
  const pieces = stationCount(a, b, step);
  const points = withSharpCorners(profile);
  const across = points.length;
  const vertices = (pieces + 1) * across;
  const us = lengthsAlong(points);
  const uScale = uMeters ?? us[across - 1];
  const position = new Float32Array(3 * vertices);
  const uv = new Float32Array(2 * vertices);
  for (let k = 0, vertex = 0; k <= pieces; k++) {
    const d = a + ((b - a) * k) / pieces;
    const { x, z, dirX, dirZ, alt } = route.pointAt(d, point);
    const along = (d - start.uvM) / vScale;
    for (let j = 0; j < across; j++, vertex++) {
      const [lat, h] = points[j];
      moved.x = x - dirZ * lat;
      moved.z = z + dirX * lat;
      moved.y = (ground ? ground(moved.x, moved.z) : alt) + h;
      moved.lat = lat;
      if (move) {
        moved.h = h;
        moved.distanceM = d;
        moved.dirX = dirX;
        moved.dirZ = dirZ;
        move(moved);
      }
      position[3 * vertex] = moved.x - start.x;
      position[3 * vertex + 1] = moved.y;
      position[3 * vertex + 2] = moved.z - start.z;
      uv[2 * vertex + (alongU ? 1 : 0)] = (us[j] + moved.lat - lat) / uScale;
      uv[2 * vertex + (alongU ? 0 : 1)] = along;
    }
  }
  const geometry = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(position, 3))
    .setAttribute("uv", new BufferAttribute(uv, 2))
    .setIndex(new BufferAttribute(stripIndex(pieces, us), 1));
  geometry.computeVertexNormals();
  return geometry;
}

/**
 * Doubles the points of a profile at corners above 50°, so that each of their sides has its own normal and the edge
 * looks sharp.
 */
function withSharpCorners(profile: Profile): Profile {
  const directionTo = (j: number) => Math.atan2(profile[j][1] - profile[j - 1][1], profile[j][0] - profile[j - 1][0]);
  return profile.flatMap((point, j) => {
    if (j === 0 || j === profile.length - 1) return [point];
    return Math.cos(directionTo(j + 1) - directionTo(j)) < Math.cos((50 * Math.PI) / 180) ? [point, point] : [point];
  });
}

/** Lengths along the profile from its first point to each of its points. */
function lengthsAlong(profile: Profile): number[] {
  let length = 0;
  return profile.map(([lat, h], j) =>
    j === 0 ? 0 : (length += Math.hypot(lat - profile[j - 1][0], h - profile[j - 1][1])),
  );
}

/**
 * Makes two triangles between neighbouring stations and points of the profile, but none between the two points of a
 * sharp corner.
 */
function stripIndex(pieces: number, us: readonly number[]): Uint16Array | Uint32Array {
  const across = us.length;
  const faces = us.flatMap((u, j) => (j > 0 && u > us[j - 1] ? [j - 1] : []));
  const index = newIndex((pieces + 1) * across, 6 * pieces * faces.length);
  for (let k = 0, at = 0; k < pieces; k++) {
    for (const j of faces) {
      const here = k * across + j;
      const next = here + across;
      index[at++] = here;
      index[at++] = here + 1;
      index[at++] = next + 1;
      index[at++] = here;
      index[at++] = next + 1;
      index[at++] = next;
    }
  }
  return index;
}
