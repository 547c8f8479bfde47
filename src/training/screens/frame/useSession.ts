import { useRef, useState } from "react";
import { trainerHub, type TrainerHub } from "../../../core/trainerHub";
import { useTrainerHub } from "../../../ui/useTrainerHub";
import { rideRecorder } from "../../record/rideRecorder";
import type { RideSample } from "../../records";
import type { TrainingSession } from "../../workouts/rides/trainingSession";
import type { FtpTestResult, TrainingResult } from "../trainingResult";
import { usePower3s } from "./usePower3s";
import { finishRide, useTrainingRide, type TrainingRideInfo } from "./useTrainingRide";
import { useTrainingTick } from "./useTrainingTick";

export interface SessionRide<T> {
  session: T;
  hub: TrainerHub;
  /** Of this ride; grows in place. */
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

/** Joins what decides in a training ride with recorder, trainer and controllers. The screen around it only draws. */
export function useSession<T extends TrainingSession>(info: TrainingRideInfo, { create, onDone, ftp }: Options<T>): SessionRide<T> {
  const hub = useTrainerHub();
  const [session] = useState(() => create(trainerHub));
  const power3s = usePower3s();
  const isOver = useRef(false);

  const end = () => {
    if (isOver.current) return;
    isOver.current = true;
    const ride = finishRide();
    onDone({ ride, saved: rideRecorder.lastSave, ...(ftp && { ftp: ftp(session) }) });
  };
  const { paused, setPaused } = useTrainingRide(info, (action) => {
    if (session.act(action)) end();
    hub.changed();
  });
  useTrainingTick((dtS) => {
    if (session.tick(dtS, { power3sW: power3s(), recordedS: rideRecorder.elapsedS })) end();
  }, !paused);

  // Until it starts, the recorder still holds the ride before.
  return { session, hub, samples: rideRecorder.active ? rideRecorder.current : none, power3sW: power3s(), paused, setPaused, end };
}
