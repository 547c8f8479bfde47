import type { Object3D, PerspectiveCamera } from "three";
import { MovingState } from "../../riders/crowd/movingState";
import type { StandingPlace } from "../placements";

/** One of the passers-by who may be animated. `dirRad` 0 looks to +z. */
export class CrowdFigure extends MovingState {
  /** Slot of the animated crowd that shows this passer-by, -1 for none. */
  slot = -1;
  /** Whether the animated crowd already draws this passer-by. */
  isAnimated = false;

  /** `c` is the shirt's colour. */
  constructor(
    readonly c: number,
    readonly coat: boolean,
    readonly wave: boolean,
  ) {
    super();
  }
}

/** The passers-by of one piece of road. */
export interface CrowdSource {
  figuren: readonly CrowdFigure[];
  /** Whether they take part in this frame. */
  aktiv: () => boolean;
  bewegen: (timeS: number) => void;
  /** Shows the still forms of people who aren't animated. Those of walkers only move on if `far`. */
  zeigen: (far: boolean) => void;
}

/** Animates the people nearest the camera, for all sections of a city. */
export interface CityCrowd {
  /** `anteil` is the share of walkers and talkers that a machine can draw. */
  readonly aktuelleStufe: { readonly anteil: number };
  prepare: (parent: Object3D) => Promise<void>;
  add: (source: CrowdSource) => void;
  remove: (source: CrowdSource) => void;
  /** Gives things in the street a soft shade around their foot. Returns a function that takes it away again. */
  shade: (places: readonly StandingPlace[], radiusM: number, isShown: () => boolean) => () => void;
  update: (timeS: number, parent: Object3D, camera: PerspectiveCamera) => void;
  dispose: () => void;
}

/** A crowd in which nobody is animated: all people are drawn, standing still. */
export const stillCrowd = (): CityCrowd => ({
  aktuelleStufe: { anteil: 1 },
  async prepare() {},
  add() {},
  remove() {},
  shade: () => () => {},
  update() {},
  dispose() {},
});
