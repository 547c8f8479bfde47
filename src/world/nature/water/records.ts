import type { Color, IUniform, Matrix4, Texture, Vector2, Vector3 } from "three";

export type WaterKind = "river" | "pond" | "lake" | "sea";

/**
 * Properties of water for which it needs a shader of its own. Whoever changes them in mid-ride sets `needsUpdate` of
 * the material that was made with them.
 */
export interface WaterVariant {
  kind: WaterKind;
  /** Layers of waves, 1 to 3. */
  layers: number;
  /** Whether it mirrors what stands around it. */
  mirror: boolean;
  /** Whether the lamps of a city glitter in it. */
  lamps: boolean;
}

export interface WaterPalette {
  shallow: Color;
  deep: Color;
  /** Metres from the shore to where the colour is that of deep water. */
  clear: number;
  /** Tint of the reflected sky. */
  sky: readonly [number, number, number];
  /** Factor on all reflected light. */
  mirror: number;
  /** How colourful reflections are, 0 to 1. */
  sat: number;
}

/** One set for all water of a world, whose values every material follows. */
export interface WaterUniforms {
  uWTime: IUniform<number>;
  /** Strength of the world's wind. */
  uWind: IUniform<number>;
  uWindDir: IUniform<Vector2>;
  /** How much rain falls on the water, 0 to 1. */
  uWet: IUniform<number>;
  uWLamp: IUniform<number>;
  /** Colour of the sun's glints, strength of the highlight, and colour of the moon's path. */
  uWSun: IUniform<Color>;
  uWSpec: IUniform<number>;
  uMoonCol: IUniform<Color>;
  /** Direction towards the sun or the moon. */
  uMoonDir: IUniform<Vector3>;
  tWN: IUniform<Texture>;
  tMirror: IUniform<Texture | null>;
  uMirrorMat: IUniform<Matrix4>;
  /** Altitude that the mirror was drawn for. */
  uMirrorY: IUniform<number>;
  uMirrorOn: IUniform<number>;
}

/** Haze that the sea fades into, taken from the fog of the scene before the sea is drawn. */
export interface SeaHazeUniforms {
  uSeaHaze: IUniform<Color>;
  uSeaDensity: IUniform<number>;
}

/** The photos of ice, which may come late or never. */
export interface IceUniforms {
  tIce: IUniform<Texture>;
  /** Normals of the ice. */
  tIceN: IUniform<Texture>;
  /** Mean luminance of the photo. */
  uIceLum: IUniform<number>;
  /** Metres that the photo covers. */
  uIceS: IUniform<number>;
  /** 1 once the photos are there. */
  uIceOn: IUniform<number>;
}
