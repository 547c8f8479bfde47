import type { Object3D, Texture } from "three";
import type { BikeType } from "../../../core/settings";
import type { RiderFigure } from "../../records";
import type { RiderLook } from "../looks";
import { ghostMaterial } from "./ghostMaterial";
import { RiderAvatar } from "./riderAvatar";

export interface FigureOptions { isGhost?: boolean; label?: string; blob?: Texture; key?: string; bikeType?: BikeType }

/** Makes the cyclists of one world, and keeps what they share. */
export interface Figures {
  /** What belongs to all of them. Shaders of hidden shapes in it are prepared before the ride, and nobody who joins later makes a frame wait. */
  group?: Object3D;
  create: (look: RiderLook, options: FigureOptions) => RiderFigure;
  /** Once a frame. */
  update?: (stepS: number) => void;
  dispose: () => void;
}

export async function loadFigures(): Promise<Figures> {
  const ghost = ghostMaterial();
  return {
    create: (look, { isGhost, ...options }) => new RiderAvatar(look, { ...options, ...(isGhost && { ghost }) }),
    update: (stepS) => { ghost.uniforms.uTime.value += stepS; },
    dispose: () => ghost.dispose(),
  };
}
