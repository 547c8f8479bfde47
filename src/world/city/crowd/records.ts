import type { Camera, Object3D } from "three";

/** One of the passers-by who move. */
export interface CrowdFigure {
  x: number;
  y: number;
  z: number;
  /** Looks towards (sin, cos) in x and z. */
  dir: number;
  /** Metres per second. */
  speed: number;
  /** Of the shirt. */
  c: number;
  coat: boolean;
  wave: boolean;
  /** Which of the animated people shows this one, -1 for none. */
  slot: number;
}

/** Those of one piece of road. */
export interface CrowdSource {
  figuren: readonly CrowdFigure[];
  /** Whether they take part in this frame. */
  aktiv: () => boolean;
  bewegen: (timeS: number) => void;
  /** Draws the still forms of those whom nobody animates, in the distance only if `far`. */
  zeigen: (far: boolean) => void;
}

/** Animates the people nearest the camera, for all sections of a city. */
export interface CityCrowd {
  /** `anteil` is the share of walkers and talkers that a machine can draw. */
  readonly aktuelleStufe: { readonly anteil: number };
  add: (source: CrowdSource) => void;
  remove: (source: CrowdSource) => void;
  /** Before people are drawn: who looks at them. */
  sehen: (camera: Camera) => void;
  update: (timeS: number, parent: Object3D | null) => void;
  dispose: () => void;
}

/** Everybody stands still, and is drawn. */
export const stillCrowd = (): CityCrowd => ({ aktuelleStufe: { anteil: 1 }, add() {}, remove() {}, sehen() {}, update() {}, dispose() {} });
