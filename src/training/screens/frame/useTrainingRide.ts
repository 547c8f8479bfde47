import { useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import type { ControllerAction } from "../../../core/records";
import { RecordedRide, type RecordedRideInfo } from "../../record/recordedRide";
import { useRecordedRide } from "../../record/useRecordedRide";
import type { RideRecord } from "../../records";

interface Handlers {
  /** Handles an action. Returns whether that was the end of the ride. */
  act: (action: ControllerAction) => boolean;
  /** Called once at most, and not when the screen just goes away. The ride is null when nothing was recorded. */
  onEnd: (ride: RideRecord | null, saved: Promise<boolean>) => void;
}

export interface TrainingRide {
  paused: boolean;
  setPaused: (paused: boolean) => void;
  finish: () => void;
}

/** Records a ride from the moment its screen opens, until it is finished or left. */
export function useTrainingRide(info: RecordedRideInfo, { act, onEnd }: Handlers): TrainingRide {
  const [paused, show] = useState(false);
  const current = useRef<RecordedRide>(null);

  const open = useEffectEvent(() => {
    const ride = new RecordedRide(info);
    ride.ride();
    if (paused) ride.pause();
    return ride;
  });
  // In a layout effect, so that the ride exists before the first press can come.
  useLayoutEffect(() => {
    const ride = (current.current = open());
    return () => ride.dispose();
  }, []);

  const setPaused = (next: boolean) => {
    if (next) current.current?.pause();
    else current.current?.ride();
    show(next);
  };
  const finish = () => {
    const ride = current.current;
    if (!ride || ride.state === "over") return;
    const record = ride.end();
    onEnd(record, ride.stored);
  };

  useRecordedRide({
    state: () => current.current?.state ?? "ready",
    pause: () => setPaused(true),
    resume: () => setPaused(false),
    onAction(action) {
      if (act(action)) finish();
      return action !== "gearUp" && action !== "gearDown";
    },
  });
  return { paused, setPaused, finish };
}
