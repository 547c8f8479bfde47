import type { Texture } from "three";
import type { BikeType } from "../../../core/settings";
import type { RiderFigure } from "../../records";
import type { RiderLook } from "../looks";
import { ghostMaterial } from "./ghostMaterial";
import { RiderAvatar } from "./riderAvatar";

export interface FigureOptions { isGhost?: boolean; label?: string; blob?: Texture; key?: string; bikeType?: BikeType }

/** Makes the cyclists of one world, and keeps what they share. */
export interface Figures {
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
