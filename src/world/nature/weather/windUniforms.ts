import { type IUniform, Vector2, Vector3 } from "three";

/**
 * Wind of the world on show, as shader uniforms. Materials share these objects and so follow their values; only the
 * weather writes them.
 */
export const windUniforms = {
  /** Seconds since the world's weather began. */
  uWindTime: { value: 0 } as IUniform<number>,
  /** Strength from 0 to 1, gusts included. */
  uWindStrength: { value: 0.3 } as IUniform<number>,
  /** Direction that the wind blows to, in x and z. */
  uWindDir: { value: new Vector2(0.57, 0.82) } as IUniform<Vector2>,
  /** How strong the gust is, how far its front has come along the wind, and the metres from one front to the next. */
  uWindGust: { value: new Vector3(0, 0, 90) } as IUniform<Vector3>,
  /** Phase of the waves in flags, in radians. */
  uFlagPhase: { value: 0 } as IUniform<number>,
};
