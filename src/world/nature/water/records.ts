import type { Color, IUniform, Matrix4, Texture, Vector2, Vector3 } from "three";

export type WaterKind = "river" | "pond" | "lake" | "sea";

/** What water needs a shader of its own for. Whoever changes it in mid-ride sets `needsUpdate` of the material that was made with it. */
export interface WaterVariant {
  kind: WaterKind;
  /** Layers of waves, 1 to 3. */
  layers: number;
  /** Shows what stands around it. */
  mirror: boolean;
  /** The lamps of a city glitter in it. */
  lamps: boolean;
}

export interface WaterPalette {
  shallow: Color;
  deep: Color;
  /** Metres from the shore to where the colour is that of deep water. */
  clear: number;
  /** Tint of the sky in it. */
  sky: readonly [number, number, number];
  /** How much of the mirror is seen. */
  mirror: number;
  /** How colourful it is. */
  sat: number;
}

/** One set for all water of a world, whose values every material follows. */
export interface WaterUniforms {
  uWTime: IUniform<number>;
  /** The world's own wind. */
  uWind: IUniform<number>;
  uWindDir: IUniform<Vector2>;
  /** Rain on it, 0 to 1. */
  uWet: IUniform<number>;
  uWLamp: IUniform<number>;
  /** Of the glints, the highlight and the moon's path. */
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

/** What the sea fades into. Written before it is drawn, from the fog of the scene. */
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
  /** Metres that it covers. */
  uIceS: IUniform<number>;
  /** 1 once they are there. */
  uIceOn: IUniform<number>;
}
