import type { GameView } from "../../records";
import type { SprintState } from "../sprintState";

type Ctx = CanvasRenderingContext2D;

/** The picture that is taken as the rider crosses the line, and the print that shows it. */
export interface PhotoFinish {
  /** Seconds on screen. */
  age: number;
}

export const newPhotoFinish = (): PhotoFinish => ({ age: Infinity });

/** Notes who is where, in the step that crosses the line. The picture is painted in the frames that follow. */
export function takePhoto(_photo: PhotoFinish, _state: SprintState): void {}

/** Whether the print is on screen, or soon will be. */
export const isPhotoUp = ({ age }: PhotoFinish): boolean => age < 3.6;

export function drawPhotoCard(_ctx: Ctx, _photo: PhotoFinish, _view: GameView, _u: number): void {}
