import { type IUniform, Vector2, type Vector3Like } from "three";
import { smoothStep, smoothUnit } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { materialPatch, type PatchedShader } from "../../shaders/shaderPatch";
import { toSquare } from "../../space/cells";
import { chunkM, type TerrainChunk } from "./terrainChunk";

/** Trees and houses stand up to here: nearer land is shown as it is built. */
const builtM = 910;
/** Where land comes down, that further away does so sooner, up to a limit: or mountains two kilometres away would rise at the very last, and fast. */
const mostBeyond = 2;
/** So long new land takes to rise to its full height. */
const riseS = 18;
/** Chunks along each side of the square that shaders know. */
const side = 13;
/** So many times as steeply the land comes down near roads: what stands beside them doesn't. */
const nearRoads = 2.5;

interface LandEndUniforms extends Record<string, IUniform> {
  /** How much of its height each chunk has, row by row. */
  uLand: IUniform<Float32Array>;
  /** The first of them, counted in chunks. */
  uLandFrom: IUniform<Vector2>;
  /** Share of a mountain's height, as riders see it, that comes up with each metre. 0 where land has all of it at once. */
  uRise: IUniform<number>;
}

/** All materials know the same land: that around the rider. */
export const builtLand: LandEndUniforms = {
  uLand: { value: new Float32Array(4 * Math.ceil((side * side) / 4)) },
  uLandFrom: { value: new Vector2() },
  uRise: { value: 0 },
};

/**
 * Where the built land ends, mountains would be cut off like a cake. They come down below the horizon there, each as far from the end as there is room,
 * and rise slowly when the land goes on behind them.
 */
export class LandEnd {
  #lastS = NaN;

  /** `time` runs in seconds. */
  constructor(
    readonly uniforms: LandEndUniforms,
    private readonly time: IUniform<number>,
  ) {}

  /** In each frame, with all chunks there are. They have no height `endM` away, and mountains begin to get theirs at `riseM`. `isRiding`: otherwise, new land has it at once. */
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
 * Behind all else that moves the vertices of ground or road. Near roads, where `roadM` is small, the land keeps its height almost to its end, and comes down with them;
 * near water, where `waterM` is, it sinks no lower than the horizon.
 */
export function addLandEnd({ vertex, uniforms }: PatchedShader, roadM = "0.0", waterM = "50.0"): void {
  Object.assign(uniforms, builtLand);
  vertex.declare(/* glsl */ `
uniform vec4 uLand[ ${Math.ceil((side * side) / 4)} ];
uniform vec2 uLandFrom;
uniform float uRise;
// Metres that the land goes on from here, as far as the next chunk.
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
  // Where the land falls away before the rider, the horizon itself is in plain view, and whatever ended there would have a ruled edge.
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

/** What the land has left of its height, in the way of `landLeft`. */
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
 * Metres by which the ground at a place has come down, as `addLandEnd` moves it, for what stands there and is seen from further away than any ground.
 * Infinite where there is none. Only the sea goes on to the horizon.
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

/** For all else that lies on the land and is seen from afar: it comes down with it. */
export const sinkWithLand = materialPatch("land end", {
  key: "tw-land-end",
  edit: (shader) => {
    addLandEnd(shader);
  },
});
