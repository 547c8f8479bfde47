import { BufferAttribute, type BufferGeometry, type IUniform } from "three";
import { clamp } from "../../../core/numbers";
import type { PatchedShader } from "../../shaders/shaderPatch";
import { terrainLevelSteps } from "./tileGeometry";

/** How near finer ground begins. All materials know the same, as they do the land's end. */
export const finerLand: { uFinerM: IUniform<number> } = { uFinerM: { value: 560 } };
/** Over so many metres it takes on its own form, */
const changeM = 100;
/** and so much later: when it is built, the rider has come nearer. */
const lateM = 20;
/** Two levels lie no further apart than this, or hardly ever. */
const mostM = 127;

/**
 * Tells finer ground what was there before, or terraces half a kilometre away would change form and colour within one picture.
 * `higherM`: by how much the coarser ground lies higher. Both geometries count from the first corner of the coarser one, which is `cells` wide.
 */
export function rememberCoarser(finer: BufferGeometry, coarser: BufferGeometry, cells: number, higherM: (x: number, z: number) => number): void {
  const { position } = finer.attributes;
  const { normal, aMix } = coarser.attributes;
  const values = new BufferAttribute(new Int16Array(4 * position.count), 4, true);
  for (let vertex = 0; vertex < position.count; vertex++) {
    const x = position.getX(vertex);
    const z = position.getZ(vertex);
    const i = x / terrainLevelSteps[2];
    const j = z / terrainLevelSteps[2];
    // Each vertex lies on one of the coarser ground's, or half way between two.
    const before = Math.floor(j) * (cells + 1) + Math.floor(i);
    const behind = Math.ceil(j) * (cells + 1) + Math.ceil(i);
    values.setXYZW(
      vertex,
      clamp(higherM(x, z) / mostM, -1, 1),
      (normal.getX(before) + normal.getX(behind)) / 2,
      (normal.getZ(before) + normal.getZ(behind)) / 2,
      (aMix.getX(before) + aMix.getX(behind)) / 4,
    );
  }
  finer.setAttribute("aCoarser", values);
}

/** Leaves `landNormal` and `landMix`, which stand for `normal` and `aMix`. */
export function addCoarserLand({ vertex, uniforms }: PatchedShader): void {
  Object.assign(uniforms, finerLand);
  vertex.declare(/* glsl */`
// Metres that the coarser ground lies higher, its normal, and half of its rock. The last is 1 where a mesh has none.
attribute vec4 aCoarser;
uniform float uFinerM;`);
  vertex.after("#include <uv_vertex>", /* glsl */`
vec3 landNormal = normal;
vec4 landMix = aMix;
float higherM = 0.0;
if ( aCoarser.w < 0.9 ) {
  float awayM = distance( ( modelMatrix * vec4( position, 1.0 ) ).xz, cameraPosition.xz );
  float coarse = smoothstep( uFinerM - ${(changeM + lateM).toFixed(1)}, uFinerM - ${lateM.toFixed(1)}, awayM );
  higherM = ${mostM.toFixed(1)} * aCoarser.x * coarse;
  landNormal = normalize( mix( normal, vec3( aCoarser.y, sqrt( max( 1.0 - dot( aCoarser.yz, aCoarser.yz ), 0.0 ) ), aCoarser.z ), coarse ) );
  landMix.x = mix( aMix.x, 2.0 * aCoarser.w, coarse );
}`);
  vertex.after("#include <beginnormal_vertex>", "objectNormal = landNormal;");
  vertex.after("#include <begin_vertex>", "transformed.y += higherM;");
}
