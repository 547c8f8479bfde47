import { useState } from "react";
import { trainerHub, type TrainerHub } from "../../../core/trainerHub";
import { useTrainerHub } from "../../../ui/useTrainerHub";
import type { RecordedRideInfo } from "../../record/recordedRide";
import { rideRecorder } from "../../record/rideRecorder";
import type { RideSample } from "../../records";
import type { TrainingSession } from "../../workouts/rides/trainingSession";
import type { FtpTestResult, TrainingResult } from "../trainingResult";
import { usePower3s } from "./usePower3s";
import { useTrainingRide } from "./useTrainingRide";
import { useTrainingTick } from "./useTrainingTick";

export interface SessionRide<T> {
  session: T;
  hub: TrainerHub;
  /** Recorded seconds of this ride. The list grows in place. */
  samples: readonly RideSample[];
  power3sW: number;
  paused: boolean;
  setPaused: (paused: boolean) => void;
  end: () => void;
}

interface Options<T> {
  create: (hub: TrainerHub) => T;
  onDone: (result: TrainingResult) => void;
  ftp?: (session: T) => FtpTestResult;
}

const none: readonly RideSample[] = [];

/**
 * Connects a training session, which makes all decisions, with recorder, trainer and controllers. The screen around it
 * only draws.
 */
export function useSession<T extends TrainingSession>(
  info: RecordedRideInfo,
  { create, onDone, ftp }: Options<T>,
): SessionRide<T> {
  const hub = useTrainerHub();
  const [session] = useState(() => create(trainerHub));
  const power3s = usePower3s();

  const { paused, setPaused, finish } = useTrainingRide(info, {
    act(action) {
      const isOver = session.act(action);
      hub.changed();
      return isOver;
    },
    onEnd: (ride, saved) => onDone({ ride, saved, ...(ftp && { ftp: ftp(session) }) }),
  });
  useTrainingTick((dtS) => {
    // Nobody can follow a plan or pass a test while the resistance is held low for safety. This is asked with each
    // tick, since nothing is drawn on a hidden page.
    if (trainerHub.safeLow) return session.wait?.();
    if (session.tick(dtS, { power3sW: power3s(), recordedS: rideRecorder.elapsedS })) finish();
  }, !paused);

  // Until the recorder starts, it still holds the previous ride.
  return {
    session,
    hub,
    samples: rideRecorder.active ? rideRecorder.current : none,
    power3sW: power3s(),
    paused,
    setPaused,
    end: finish,
  };
}
