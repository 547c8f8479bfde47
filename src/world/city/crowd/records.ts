import type { Object3D, PerspectiveCamera } from "three";
import { MovingState } from "../../riders/crowd/movingState";
import type { StandingPlace } from "../placements";

/** One of the passers-by who move. `dirRad` 0 looks to +z. */
export class CrowdFigure extends MovingState {
  /** Which of the animated people shows this one, -1 for none. */
  slot = -1;
  /** Whether that one can be seen by now. */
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

/** Those of one piece of road. */
export interface CrowdSource {
  figuren: readonly CrowdFigure[];
  /** Whether they take part in this frame. */
  aktiv: () => boolean;
  bewegen: (timeS: number) => void;
  /** Draws the still forms of those whom nobody animates, also of those who walk if `far`. */
  zeigen: (far: boolean) => void;
}

/** Animates the people nearest the camera, for all sections of a city. */
export interface CityCrowd {
  /** `anteil` is the share of walkers and talkers that a machine can draw. */
  readonly aktuelleStufe: { readonly anteil: number };
  prepare: (parent: Object3D) => Promise<void>;
  add: (source: CrowdSource) => void;
  remove: (source: CrowdSource) => void;
  /** What stands in the street gets a soft shade around its foot. Gives the undo. */
  shade: (places: readonly StandingPlace[], radiusM: number, isShown: () => boolean) => () => void;
  update: (timeS: number, parent: Object3D, camera: PerspectiveCamera) => void;
  dispose: () => void;
}

/** Everybody stands still, and is drawn. */
export const stillCrowd = (): CityCrowd => ({
  aktuelleStufe: { anteil: 1 },
  async prepare() {},
  add() {},
  remove() {},
  shade: () => () => {},
  update() {},
  dispose() {},
});
