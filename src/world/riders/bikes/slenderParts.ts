import {
  BufferAttribute,
  type BufferGeometry,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  Vector3,
} from "three";
import { currentQuality } from "../../quality/preset";
import { materialPatch } from "../../shaders/shaderPatch";

/** Width that a wire has at least, as a share of the picture's height. Zero where edges are smoothed. */
const least = { value: 0 };
const plainShare = 1.15 / 800;

const patch = materialPatch("slender parts", {
  key: "-slender",
  edit({ vertex, uniforms }) {
    uniforms.uSlender = least;
    vertex.declare("attribute float aSlenderM;\nuniform float uSlender;");
    vertex.after(
      "#include <begin_vertex>",
      /* glsl */ `
if ( aSlenderM > 0.0 ) transformed += normal * max( 0.0, - uSlender / projectionMatrix[ 1 ][ 1 ] * ( modelViewMatrix * vec4( position, 1.0 ) ).z - aSlenderM );`,
    );
    vertex.after(
      "#include <color_vertex>",
      /* glsl */ `
if ( aSlenderM < 0.0 && uSlender > 0.0 ) vColor.rgb = vec3( 0.1 );`,
    );
  },
  samples: (apply) => [apply(new MeshStandardMaterial({ vertexColors: true }))],
});

/** Widens spokes to at least a pixel where nothing smooths edges: narrower ones fall apart into dots there. */
export const applySlenderParts = (material: Material): void => void patch(material);

/** Sets the least width of wires for the quality as it is now. */
export function smoothSlenderParts(): void {
  least.value = currentQuality().msaa > 0 ? 0 : plainShare;
}

const thickestM = 0.005;
const shortestM = 0.12;
const mostVertices = 40;

/**
 * Finds the wires in all meshes below a node, and notes how thick they are in the attribute `aSlenderM`. The chain's
 * links, light and dark in turn, would glitter where nothing smooths edges: they get −1, and one colour there. They
 * alone are made of single triangles.
 */
export function markSlenderParts(root: Object3D): void {
  root.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    const geometry = part.geometry as BufferGeometry;
    const places = geometry.attributes.position.array;
    const radii = new Float32Array(places.length / 3);
    let hasWires = false;
    for (const piece of piecesOf(geometry)) {
      const radius = piece.length === 3 ? -1 : wireRadius(places, piece);
      if (radius === 0) continue;
      for (const vertex of piece) radii[vertex] = radius;
      hasWires = true;
    }
    if (hasWires) geometry.setAttribute("aSlenderM", new BufferAttribute(radii, 1));
  });
}

/** Groups of vertices that triangles join. */
function piecesOf({ index, attributes }: BufferGeometry): Iterable<number[]> {
  const parents = new Uint32Array(attributes.position.count).map((_, vertex) => vertex);
  const rootOf = (vertex: number) => {
    let at = vertex;
    while (parents[at] !== at) at = parents[at] = parents[parents[at]];
    return at;
  };
  const corners = index?.array ?? [];
  for (let i = 0; i < corners.length; i += 3) {
    const first = rootOf(corners[i]);
    parents[rootOf(corners[i + 1])] = first;
    parents[rootOf(corners[i + 2])] = first;
  }
  const pieces = new Map<number, number[]>();
  for (const vertex of parents.keys()) {
    const root = rootOf(vertex);
    const piece = pieces.get(root);
    if (piece) piece.push(vertex);
    else pieces.set(root, [vertex]);
  }
  return pieces.values();
}

/** Radius of a wire in metres; 0 for whatever isn't straight, long and thin. */
function wireRadius(places: ArrayLike<number>, piece: readonly number[]): number {
  const away = (one: number, other: number) =>
    Math.hypot(
      places[3 * one] - places[3 * other],
      places[3 * one + 1] - places[3 * other + 1],
      places[3 * one + 2] - places[3 * other + 2],
    );
  const farthest = (from: number) =>
    piece.reduce((best, vertex) => (away(vertex, from) > away(best, from) ? vertex : best), from);
  // A tube's vertices run from one end to the other.
  if (piece.length > mostVertices || away(piece[0], piece.at(-1)!) < shortestM / 2) return 0;
  const end = farthest(piece[0]);
  const other = farthest(end);
  if (away(end, other) < shortestM) return 0;
  const from = new Vector3().fromArray(places, 3 * end);
  const way = new Vector3()
    .fromArray(places, 3 * other)
    .sub(from)
    .normalize();
  const place = new Vector3();
  const thickness = Math.max(
    ...piece.map((vertex) =>
      place
        .fromArray(places, 3 * vertex)
        .sub(from)
        .cross(way)
        .length(),
    ),
  );
  return thickness < thickestM ? thickness / 2 : 0;
}
