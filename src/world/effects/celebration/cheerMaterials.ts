import {
  AdditiveBlending,
  ClampToEdgeWrapping,
  type DataTexture,
  LinearFilter,
  type Material,
  type MaterialParameters,
  type Object3D,
} from "three";
import { smoothUnit } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { makeDataTexture } from "../../files/bakes/bakedTextures";

/**
 * Options of materials for light that lies on things: neither haze nor tone mapping changes it. Like the road's
 * markings it is drawn a little nearer, or it would sink into the asphalt further away.
 */
export const lightOnRoad = {
  transparent: true,
  depthWrite: false,
  blending: AdditiveBlending,
  toneMapped: false,
  fog: false,
  polygonOffset: true,
  polygonOffsetFactor: -4,
  polygonOffsetUnits: -50,
} as const satisfies MaterialParameters & { fog: boolean };

/**
 * Dims a light at night, when eyes and pictures are used to the dark and less light looks as bright. `light`, from 0 to
 * 1, is asked before each drawing.
 */
export function dimAtNight(thing: Object3D & { material: Material }, light: () => number): void {
  thing.onBeforeRender = ({ toneMappingExposure }) => {
    thing.material.opacity = light() / Math.max(1, toneMappingExposure) ** 1.5;
  };
}

/** Makes a white texture. `alphaAt` gives the opacity at the middle of each texel, whose `u` and `v` go from 0 to 1. */
function alphaTexture(width: number, height: number, alphaAt: (u: number, v: number) => number): DataTexture {
  const bytes = new Uint8Array(4 * width * height).fill(255);
  for (let i = 0; i < width * height; i++)
    bytes[4 * i + 3] = Math.round(
      255 * clamp(alphaAt(((i % width) + 0.5) / width, (Math.floor(i / width) + 0.5) / height), 0, 1),
    );
  const texture = makeDataTexture(bytes, width, height, false, ClampToEdgeWrapping);
  texture.wrapT = ClampToEdgeWrapping;
  return texture;
}

const fromMiddle = (u: number, v: number): number => 2 * Math.hypot(u - 0.5, v - 0.5);
const bell = (x: number): number => Math.exp(-x * x);

/** `isFancy` adds a second, thinner rim inside the first. */
export function ringTexture(isFancy: boolean): DataTexture {
  const size = 64;
  const texture = alphaTexture(size, size, (u, v) => {
    const e = fromMiddle(u, v);
    // Stays transparent: the outermost texels go on over all the road around the ring.
    if (e >= 1 || Math.max(Math.abs(u - 0.5), Math.abs(v - 0.5)) > 0.5 - 1 / size) return 0;
    const inner = isFancy ? 0.35 * bell((e - 0.66) / 0.03) : 0;
    return clamp((bell((e - 0.88) / 0.055) + 0.14 * e ** 3 + inner) * Math.min(1, (1 - e) / 0.04), 0, 1);
  });
  // Smaller copies of the texture would mix the ring into its outermost texels.
  texture.generateMipmaps = false;
  texture.minFilter = LinearFilter;
  return texture;
}

export const bandTexture = (): DataTexture => alphaTexture(32, 1, (u) => (4 * u * (1 - u)) ** 2);

export const dotTexture = (): DataTexture =>
  alphaTexture(32, 32, (u, v) => {
    const e = fromMiddle(u, v);
    return 0.65 * smoothUnit(1 - e) + 0.6 * bell(e / 0.22);
  });
