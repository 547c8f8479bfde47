import { BackSide, BufferAttribute, type BufferGeometry, MeshDepthMaterial, type Texture } from "three";
import { materialPatch } from "./shaderPatch";

/** How far surfaces swell in the distance: 0.4 of a pixel's height, in a picture of 720 rows. */
const swell = ((0.4 * 2) / 720).toFixed(6);

/**
 * Swells thin things in the distance. Poles would be thinner than a pixel there and vanish, while the lamp or the flag
 * on them floats in the air. Only shapes with `swellTogether` swell.
 */
export const keepThinThings = materialPatch("thin things", {
  key: "-thin",
  edit({ vertex }) {
    vertex.declare("attribute vec3 aSwell;");
    vertex.after(
      "#include <begin_vertex>",
      /* glsl */ `
{
  vec4 seen = vec4( transformed, 1.0 );
  #ifdef USE_INSTANCING
    seen = instanceMatrix * seen;
  #endif
  float awayM = - ( modelViewMatrix * seen ).z;
  transformed += aSwell * clamp( awayM * ${swell} / projectionMatrix[ 1 ][ 1 ] - 0.015, 0.0, 0.2 );
}`,
    );
  },
});

/**
 * GLSL for how far thin things swell in a shadow map: about 0.8 of a texel, in a map of 2048. Where texels are finer
 * than a pole, nothing swells.
 */
export const shadowSwellM = "clamp( 0.0008 / projectionMatrix[ 0 ][ 0 ] - 0.02, 0.0, 0.1 )";

const swellShadow = materialPatch("shadows of thin things", {
  key: "-thin-shadow",
  edit({ vertex }) {
    vertex.declare("attribute vec3 aSwell;");
    // Between the boards of benches are gaps as narrow as a texel: left open, their shadow would be a sieve also near
    // by.
    vertex.after("#include <begin_vertex>", `transformed += aSwell * max( ${shadowSwellM}, 0.015 );`);
  },
  samples: (apply) => [apply(new MeshDepthMaterial())],
});

/**
 * Returns a material for shadow maps that keeps thin things. A map that reaches far has texels as wide as a pole, whose
 * shadow would be a row of dashes that crawls as one rides. Three.js hands the material the side, and the `map` of the
 * thing's own one: with them from the start, no other shader is linked in mid-ride.
 */
export const thinShadowMaterial = (map: Texture | null = null): MeshDepthMaterial =>
  swellShadow(new MeshDepthMaterial({ map, side: BackSide }));

/**
 * Lets corners in the same place swell the same way. Along their own faces' normals they would part, and the sky shine
 * through a balloon's seams.
 */
export function swellTogether(shape: BufferGeometry): BufferGeometry {
  const { position, normal } = shape.attributes;
  const { count } = position;
  const places = new Map<number, number>();
  const placeOf = new Uint32Array(count);
  const sums = new Float32Array(3 * count);
  for (let i = 0; i < count; i++) {
    // Millimetres side by side in one number.
    const key =
      Math.round(1000 * position.getX(i)) +
      2 ** 17 * (Math.round(1000 * position.getY(i)) + 2 ** 17 * Math.round(1000 * position.getZ(i)));
    let place = places.get(key);
    if (place === undefined) places.set(key, (place = places.size));
    placeOf[i] = place;
    sums[3 * place] += normal.getX(i);
    sums[3 * place + 1] += normal.getY(i);
    sums[3 * place + 2] += normal.getZ(i);
  }
  // Four bytes for each corner, as graphics cards like them.
  const ways = new Int8Array(4 * count);
  for (let i = 0; i < count; i++) {
    const at = 3 * placeOf[i];
    const length = Math.sqrt(sums[at] ** 2 + sums[at + 1] ** 2 + sums[at + 2] ** 2);
    // Both sides of a sheet stay where they are.
    if (length > 0.01)
      for (let axis = 0; axis < 3; axis++) ways[4 * i + axis] = Math.round((127 * sums[at + axis]) / length);
  }
  return shape.setAttribute("aSwell", new BufferAttribute(ways, 4, true));
}
