import { BufferAttribute, type BufferGeometry, type IUniform } from "three";
import type { PatchedShader } from "../../shaders/shaderPatch";
import { isCutForwards, rimHeight, rimNormal, rimShare } from "./levelTops";
import { terrainLevelSteps, type TileLevel } from "./tileLevel";

/** How near finer ground begins. All materials know the same, as they do the land's end. */
export const finerLand: { uFinerM: IUniform<number> } = { uFinerM: { value: 560 } };
/** Over so many metres it takes on its own form, */
const changeM = 100;
/** and so much later: when it is built, the rider has come nearer. */
const lateM = 20;

/**
 * The form that finer ground begins with: that of the coarser one before it, with twice as much between two vertices. Otherwise, terraces
 * half a kilometre away would change within one picture.
 */
export class CoarserForm {
  /** Of each vertex: where it lies, and half of how much rock there is. */
  readonly #place: BufferAttribute;
  /** Its normal's x and z, how much snow there is, and what stands above it. A shader has no room for more. */
  readonly #cover: BufferAttribute;
  readonly #side: number;

  constructor(
    private readonly before: TileLevel,
    vertices: number,
  ) {
    this.#place = new BufferAttribute(new Float32Array(4 * vertices), 4);
    this.#cover = new BufferAttribute(new Float32Array(4 * vertices), 4);
    this.#side = Math.sqrt(before.heights.length);
  }

  /** `x` and `z` count from the first corner of the ground before. */
  read(x: number, z: number, vertex: number): void {
    const {
      heights,
      tops,
      geometry: {
        attributes: { position, normal, aMix, aWood },
      },
    } = this.before;
    const i = x / terrainLevelSteps[2];
    const j = z / terrainLevelSteps[2];
    // It lies on a vertex of the ground before, or half way between two.
    let a = Math.floor(j) * this.#side + Math.floor(i);
    let b = Math.ceil(j) * this.#side + Math.ceil(i);
    if (i % 1 > 0 && j % 1 > 0 && !isCutForwards(heights, a, this.#side)) {
      a++;
      b--;
    }
    const [normalX, normalY, normalZ] = [
      normal.getX(a) + normal.getX(b),
      normal.getY(a) + normal.getY(b),
      normal.getZ(a) + normal.getZ(b),
    ];
    const length = Math.sqrt(normalX * normalX + normalY * normalY + normalZ * normalZ);
    this.#cover.setXYZW(
      vertex,
      normalX / length,
      normalZ / length,
      (aMix.getW(a) + aMix.getW(b)) / 2,
      (aWood.getX(a) + aWood.getX(b)) / 2,
    );
    const isRim = tops !== undefined && tops[a] !== tops[b];
    if (isRim && tops[b] === 1) [a, b] = [b, a];
    const share = isRim ? rimShare(heights[b]) : 0.5;
    for (let k = 0; k < 3; k++)
      this.#place.setComponent(
        vertex,
        k,
        position.getComponent(a, k) * (1 - share) + position.getComponent(b, k) * share,
      );
    this.#place.setW(vertex, (aMix.getX(a) + aMix.getX(b)) / 4);
    if (!isRim) return;
    this.#place.setY(vertex, rimHeight(heights[a], heights[b])).setW(vertex, 0.5);
    const [rimX, , rimZ] = rimNormal(position.getX(b) - position.getX(a), position.getZ(b) - position.getZ(a));
    this.#cover.setX(vertex, rimX).setY(vertex, rimZ);
  }

  /** For the foot of a wall that hangs from the tile's edge. */
  hang(below: number, above: number, metres: number): void {
    this.#place.copyAt(below, this.#place, above).setY(below, this.#place.getY(above) - metres);
    this.#cover.copyAt(below, this.#cover, above);
  }

  addTo(geometry: BufferGeometry): void {
    geometry.setAttribute("aCoarser", this.#place).setAttribute("aCoarserCover", this.#cover);
  }
}

/** Leaves `landNormal`, `landMix` and `landWood`, which stand for `normal`, `aMix` and `aWood`. */
export function addCoarserForm({ vertex, uniforms }: PatchedShader): void {
  Object.assign(uniforms, finerLand);
  vertex.declare(/* glsl */ `
// The last number is 1 where a mesh has none.
attribute vec4 aCoarser;
attribute vec4 aCoarserCover;
uniform float uFinerM;`);
  vertex.after(
    "#include <uv_vertex>",
    /* glsl */ `
float coarse = 0.0;
vec3 landNormal = normal;
vec4 landMix = aMix;
float landWood = aWood;
if ( aCoarser.w < 0.9 ) {
  coarse = smoothstep( uFinerM - ${(changeM + lateM).toFixed(1)}, uFinerM - ${lateM.toFixed(1)}, distance( ( modelMatrix * vec4( aCoarser.xyz, 1.0 ) ).xz, cameraPosition.xz ) );
  vec2 lean = aCoarserCover.xy;
  landNormal = normalize( mix( normal, vec3( lean.x, sqrt( max( 1.0 - dot( lean, lean ), 0.0 ) ), lean.y ), coarse ) );
  landMix.xw = mix( aMix.xw, vec2( 2.0 * aCoarser.w, aCoarserCover.z ), coarse );
  landWood = mix( aWood, aCoarserCover.w, coarse );
}`,
  );
  vertex.after("#include <beginnormal_vertex>", "objectNormal = landNormal;");
  vertex.after("#include <begin_vertex>", "transformed = mix( transformed, aCoarser.xyz, coarse );");
}
