import { hudUnit } from "../../kit/text";
import { withDisplay } from "../../kit/sprites";
import type { GameView } from "../../records";
import type { SprintState } from "../sprintState";
import { drawPhotoCard, newPhotoFinish, type PhotoFinish } from "./photoFinish";

type Ctx = CanvasRenderingContext2D;

/** What the display remembers from frame to frame. */
export interface SprintDisplay {
  /** Racers who are still riding but not to be seen: behind the camera or beside the picture. Whoever draws the racers fills it before each display, which empties it. */
  readonly hidden: number[];
  /** `takePhoto` starts a new one at the rider's finish. */
  readonly photo: PhotoFinish;
  /** Seconds that the results of the last heat have been there. */
  resultsS: number;
}

export const createSprintDisplay = (): SprintDisplay => ({ hidden: [], photo: newPhotoFinish(), resultsS: 0 });

/** Unit of the display and of texts over the road, in layout pixels. */
export const sprintUnit = (w: number, h: number): number => hudUnit(w, h) * (w < 600 ? 1.2 : 1);

/** All that stands before the finished frame. `cameraLatM` is how far the camera is to the right of the road's middle; `drawTexts` draws what floats up, between the start lights and the results. */
export function drawSprintDisplay(ctx: Ctx, display: SprintDisplay, _state: SprintState, view: GameView, _cameraLatM: number, drawTexts: () => void): void {
  const { w, h, preview, phase } = view;
  const u = sprintUnit(w, h);
  if (w >= 24 * u && h >= 20 * u && !preview && phase !== "intro") {
    withDisplay(ctx, () => {
      drawTexts();
      drawPhotoCard(ctx, display.photo, view, u);
    });
  }
  display.hidden.length = 0;
}
