import type { StepRunner } from "../../../core/steps";
import { heatDistance, racerPlace, type SprintState } from "../sprintState";

/** Somebody in the picture. */
export interface PhotoRacer {
  id: number;
  lane: number;
  /** Seconds by which they reach the line after the rider; negative if they come first. */
  dtS: number;
  crank: number;
}

/** The picture that is taken as the rider crosses the line, and the print that shows it. */
export interface PhotoFinish {
  racers: readonly PhotoRacer[];
  finishS: number;
  place: number;
  /** Seconds from the rider to the fastest opponent; negative when the opponent was first. */
  marginS: number;
  /** Game time at the finish. */
  takenT: number;
  /** Seconds that the print has been flying in, once there is a picture. */
  flownS: number;
  /** `wanted` until the first frame after the finish. */
  painting: StepRunner | "wanted" | null;
}

export const photoShownS = 3.6;

export const newPhotoFinish = (): PhotoFinish => ({
  racers: [],
  finishS: 0,
  place: 1,
  marginS: 0,
  takenT: -Infinity,
  flownS: 0,
  painting: null,
});

/** Notes who is where, in the step that crosses the line. The picture is painted in the frames that follow. */
export function takePhoto(photo: PhotoFinish, state: SprintState): void {
  const [player, ...opponents] = state.racers;
  const distanceM = heatDistance(state);
  const finishS = player.finishT ?? state.raceT;
  const racers = state.racers.map(({ id, lane, x, v, finishT, crank }) => ({
    id,
    lane,
    crank,
    dtS: (finishT ?? finishS + (distanceM - x) / Math.max(1, v)) - finishS,
  }));
  const marginS = Math.min(...opponents.map(({ id }) => racers[id].dtS));
  Object.assign(photo, {
    racers,
    finishS,
    marginS,
    place: racerPlace(state, player),
    takenT: state.t,
    flownS: 0,
    painting: "wanted",
  });
}

/** Whether the print is on screen, or soon will be. */
export const isPhotoUp = ({ takenT }: PhotoFinish, { t }: SprintState): boolean => t - takenT < photoShownS;
