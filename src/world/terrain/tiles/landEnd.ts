import { type IUniform, Vector2, type Vector3Like } from "three";
import { smoothStep, smoothUnit } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { materialPatch, type PatchedShader } from "../../shaders/shaderPatch";
import { toSquare } from "../../space/cells";
import { chunkM, type TerrainChunk } from "./terrainChunk";

/** Distance up to which trees and houses stand: nearer land has its full height. */
const builtM = 910;
/**
 * Limit on how much sooner far land comes down before the end of the built land. Without one, mountains two kilometres
 * away would rise at the very last, and fast.
 */
const mostBeyond = 2;
/** Seconds that new land takes to rise to its full height. */
const riseS = 18;
/** Chunks along each side of the square that shaders know. */
const side = 13;
/**
 * How many times as steeply land comes down near roads. It keeps its height longer there, since what stands beside
 * roads doesn't sink.
 */
const nearRoads = 2.5;

interface LandEndUniforms extends Record<string, IUniform> {
  /** How much of its height each chunk has, row by row. */
  uLand: IUniform<Float32Array>;
  /** Place of the first chunk in `uLand`, counted in chunks. */
  uLandFrom: IUniform<Vector2>;
  /**
   * Share of a mountain's height, as riders see it, that comes up with each metre. 0 where land has all of it at once.
   */
  uRise: IUniform<number>;
}

/** Uniforms that all materials share: the land around the rider. */
export const builtLand: LandEndUniforms = {
  uLand: { value: new Float32Array(4 * Math.ceil((side * side) / 4)) },
  uLandFrom: { value: new Vector2() },
  uRise: { value: 0 },
};

/**
 * Lets mountains sink below the horizon where the built land ends: otherwise they would look cut off like a cake. They
 * sink over the last 512 m, and rise slowly once land is built behind them.
 */
export class LandEnd {
  #lastS = NaN;

  /** `time` runs in seconds. */
  constructor(
    readonly uniforms: LandEndUniforms,
    private readonly time: IUniform<number>,
  ) {}

  /**
   * Updates the heights of all chunks, in each frame. Chunks at least `endM` away have none, and mountains begin to
   * rise at `riseM`. Unless `isRiding`, new land has its full height at once.
   */
  update(
    chunks: ReadonlyMap<number, TerrainChunk>,
    x: number,
    z: number,
    { endM, riseM }: { endM: number; riseM: number },
    isRiding: boolean,
  ): void {
    const stepS = clamp(this.time.value - this.#lastS, 0, 0.1) || 0;
    this.#lastS = this.time.value;
    const {
      uLand: { value: land },
      uLandFrom: { value: from },
      uRise,
    } = this.uniforms;
    uRise.value = 1 / (riseM - builtM);
    from.set(Math.floor(x / chunkM) - (side - 1) / 2, Math.floor(z / chunkM) - (side - 1) / 2);
    land.fill(0);
    for (const chunk of chunks.values()) {
      const { x0, z0, isBuilt } = chunk.whole;
      const height = toSquare(x0, z0, chunkM, x, z) < endM ? 1 : 0;
      chunk.risen = isRiding
        ? chunk.risen + clamp((isBuilt ? height : 0) - chunk.risen, -stepS / riseS, stepS / riseS)
        : height;
      const i = x0 / chunkM - from.x;
      const j = z0 / chunkM - from.y;
      if (Math.min(i, j) >= 0 && Math.max(i, j) < side) land[i + side * j] = chunk.risen;
    }
  }
}

/**
 * Lowers the ground or road where the built land ends. Goes after all else that moves their vertices. `roadM` and
 * `waterM` are shader code for the distance to a road and the height above water. Near roads, land keeps its height
 * almost to its end; near water, it sinks no lower than the horizon.
 */
export function addLandEnd({ vertex, uniforms }: PatchedShader, roadM = "0.0", waterM = "50.0"): void {
  Object.assign(uniforms, builtLand);
  vertex.declare(/* glsl */ `
uniform vec4 uLand[ ${Math.ceil((side * side) / 4)} ];
uniform vec2 uLandFrom;
uniform float uRise;
// How far the land goes on from here, in chunks, 1 at most.
float landLeft( vec2 at ) {
  float left = ${chunkM.toFixed(1)};
  vec2 here = floor( at / ${chunkM.toFixed(1)} );
  for ( int k = 0; k < 9; k ++ ) {
    vec2 cell = here + vec2( k % 3 - 1, k / 3 - 1 );
    ivec2 known = ivec2( cell - uLandFrom );
    int n = known.x + ${side} * known.y;
    float risen = min( known.x, known.y ) < 0 || max( known.x, known.y ) >= ${side} ? 0.0 : uLand[ n / 4 ][ n % 4 ];
    vec2 gap = max( max( cell * ${chunkM.toFixed(1)} - at, at - ( cell + 1.0 ) * ${chunkM.toFixed(1)} ), 0.0 );
    left = min( left, length( gap ) + ${chunkM.toFixed(1)} * risen * risen * ( 3.0 - 2.0 * risen ) );
  }
  return left / ${chunkM.toFixed(1)};
}
float besideRoad( float left ) {
  return mix( min( ${nearRoads.toFixed(1)} * left, 1.0 ), left, smoothstep( 15.0, 50.0, ${roadM} ) );
}`);
  vertex.before(
    "#include <project_vertex>",
    /* glsl */ `
{
  vec3 from = ( modelMatrix * vec4( transformed, 1.0 ) ).xyz;
  float beyondM = distance( from.xz, cameraPosition.xz ) - ${builtM.toFixed(1)};
  float beyond = min( beyondM / 250.0, ${mostBeyond.toFixed(1)} );
  // Height by which land can be lowered: down to the horizon and, away from water, further. Where land falls away
  // before the rider, the horizon is in plain view, and whatever ended there would have a ruled edge.
  float high = from.y - cameraPosition.y + 50.0 * beyond * smoothstep( 30.0, 50.0, ${waterM} );
  if ( beyond > 0.0 && high > 0.0 ) {
    float left = besideRoad( landLeft( from.xz ) );
    float share = left / max( left + ( 1.0 - left ) * beyond, 0.0001 );
    // What is further away looks lower: summits rise evenly to the eye, not in metres.
    float risen = besideRoad( max( ( 1.0 + beyondM / ${builtM.toFixed(1)} ) * ( 1.0 - beyondM * uRise ), 0.0 ) );
    transformed.y -= high * ( 1.0 - min( share * share * ( 3.0 - 2.0 * share ), risen ) );
  }
}`,
  );
}

/** How far the land goes on from a place, in chunks, 1 at most. Does the same as `landLeft` in the shader. */
function landLeft(x: number, z: number): number {
  const {
    uLand: { value: land },
    uLandFrom: { value: from },
  } = builtLand;
  const hereX = Math.floor(x / chunkM);
  const hereZ = Math.floor(z / chunkM);
  let left = 1;
  for (let cellX = hereX - 1; cellX <= hereX + 1; cellX++) {
    for (let cellZ = hereZ - 1; cellZ <= hereZ + 1; cellZ++) {
      const i = cellX - from.x;
      const j = cellZ - from.y;
      const risen = Math.min(i, j) < 0 || Math.max(i, j) >= side ? 0 : land[i + side * j];
      const gapX = Math.max(cellX * chunkM - x, x - (cellX + 1) * chunkM, 0);
      const gapZ = Math.max(cellZ * chunkM - z, z - (cellZ + 1) * chunkM, 0);
      left = Math.min(left, Math.sqrt(gapX * gapX + gapZ * gapZ) / chunkM + smoothUnit(risen));
    }
  }
  return left;
}

const besideRoad = (left: number, roadM: number): number => {
  const beside = Math.min(nearRoads * left, 1);
  return beside + (left - beside) * smoothStep(15, 50, roadM);
};

/**
 * Metres by which `addLandEnd` has lowered the ground at a place, for what stands there and is seen from further away
 * than any ground. Infinite where no land is built, except by the sea, which goes on to the horizon.
 */
export function landDrop({ x, y, z }: Vector3Like, eye: Vector3Like, roadM: number, waterM: number): number {
  const beyondM = Math.sqrt((x - eye.x) ** 2 + (z - eye.z) ** 2) - builtM;
  if (beyondM <= 0) return 0;
  const beyond = Math.min(beyondM / 250, mostBeyond);
  const whole = landLeft(x, z);
  const inland = smoothStep(30, 50, waterM);
  if (whole === 0 && inland === 1) return Infinity;
  const high = y - eye.y + 50 * beyond * inland;
  if (high <= 0) return 0;
  const left = besideRoad(whole, roadM);
  const share = smoothUnit(left / Math.max(left + (1 - left) * beyond, 0.0001));
  const risen = besideRoad(Math.max((1 + beyondM / builtM) * (1 - beyondM * builtLand.uRise.value), 0), roadM);
  return high * (1 - Math.min(share, risen));
}

/** Lets the material of roads and of all else that lies on the land come down with it. */
export const sinkWithLand = materialPatch("land end", {
  key: "tw-land-end",
  edit: (shader) => {
    addLandEnd(shader);
  },
});
