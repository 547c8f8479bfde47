import { BufferAttribute, type BufferGeometry, type IUniform } from "three";
import type { PatchedShader } from "../../shaders/shaderPatch";
import { isCutForwards, rimHeight, rimNormal, rimShare } from "./levelTops";
import { terrainLevelSteps, type TileLevel } from "./tileLevel";

/**
 * Distance from the camera within which finer ground is drawn. Shared by all materials, like the uniforms of the land's
 * end.
 */
export const finerLand: { uFinerM: IUniform<number> } = { uFinerM: { value: 560 } };
/** Metres over which finer ground changes from the form of coarser ground to its own. */
const changeM = 100;
/** Metres by which that change begins later than `uFinerM`: when finer ground is built, the rider has come nearer. */
const lateM = 20;

/**
 * The form that finer ground begins with: that of the coarser ground it replaces, whose vertices lie twice as far
 * apart. Without it, terraces half a kilometre away would change from one frame to the next.
 */
export class CoarserForm {
  /**
   * For each vertex, its place on the coarser ground, and half the weight of rock there: 1 marks a mesh without a
   * coarser form.
   */
  readonly #place: BufferAttribute;
  /**
   * What the coarser ground has at each vertex: x and z of its normal, the weight of snow, and how much light plants
   * take. A shader has no room for more.
   */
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

  /** Reads the coarser ground at a vertex. `x` and `z` are measured from its first corner. */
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
    // The place lies on a vertex of the coarser ground, or halfway between two.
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

  /** Copies a vertex at the tile's edge to the foot of the skirt that hangs from it. */
  hang(below: number, above: number, metres: number): void {
    this.#place.copyAt(below, this.#place, above).setY(below, this.#place.getY(above) - metres);
    this.#cover.copyAt(below, this.#cover, above);
  }

  addTo(geometry: BufferGeometry): void {
    geometry.setAttribute("aCoarser", this.#place).setAttribute("aCoarserCover", this.#cover);
  }
}

/**
 * Blends the ground from the coarser form to its own. Later shader code uses `landNormal`, `landMix` and `landWood` in
 * place of `normal`, `aMix` and `aWood`.
 */
export function addCoarserForm({ vertex, uniforms }: PatchedShader): void {
  Object.assign(uniforms, finerLand);
  vertex.declare(/* glsl */ `
// Place on the coarser ground, and half the weight of rock there: 1 marks a mesh without a coarser form.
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
