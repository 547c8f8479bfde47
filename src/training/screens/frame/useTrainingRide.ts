import { useEffect, useEffectEvent, useRef, useState } from "react";
import type { ControllerAction } from "../../../core/records";
import { trainerHub } from "../../../core/trainerHub";
import { pushBackHandler } from "../../../ui/navigation/backStack";
import { setNavigationEnabled } from "../../../ui/navigation/navigation";
import { takeAction, useHubAction } from "../../../ui/useTrainerHub";
import { rideRecorder } from "../../record/rideRecorder";
import type { RideKind, RideRecord } from "../../records";

export interface TrainingRideInfo { kind: RideKind; title: string; routeId?: string }

export interface TrainingRide {
  paused: boolean;
  setPaused: (paused: boolean) => void;
}

/** Records a ride from the moment its screen opens, until it is finished or left. */
export function useTrainingRide({ kind, title, routeId }: TrainingRideInfo, onAction: (action: ControllerAction) => void): TrainingRide {
  const [paused, show] = useState(false);
  // A press may come before the screen has been drawn anew.
  const isPaused = useRef(false);

  const setPaused = (next: boolean) => {
    takeAction();
    isPaused.current = next;
    rideRecorder.setPaused(next);
    setNavigationEnabled(next);
    if (next) trainerHub.setTarget({ kind: "free" });
    show(next);
  };
  const toggle = useEffectEvent(() => setPaused(!isPaused.current));
  const start = useEffectEvent(() => {
    rideRecorder.start(kind, title, routeId);
    rideRecorder.setPaused(isPaused.current);
  });

  useEffect(() => {
    start();
    setNavigationEnabled(false);
    const removeBack = pushBackHandler(() => {
      toggle();
      return true;
    });
    const listening = new AbortController();
    // While riding, the navigation leaves all keys alone.
    document.addEventListener("keydown", (event) => {
      if (event.key !== "Escape" || event.defaultPrevented || isPaused.current) return;
      event.preventDefault();
      toggle();
    }, { signal: listening.signal });
    return () => {
      listening.abort();
      removeBack();
      finishRide();
    };
  }, []);

  useHubAction((action) => {
    if (action === "menu" || (action === "back" && !isPaused.current)) toggle();
    else if (!isPaused.current) onAction(action);
  });

  return { paused, setPaused };
}

/** Whatever way a ride ends: the trainer lets go, and the controllers belong to the menus again. Null when nothing was recorded. */
export function finishRide(): RideRecord | null {
  const ride = rideRecorder.active ? rideRecorder.stop() : null;
  rideRecorder.setPaused(false);
  trainerHub.setTarget({ kind: "free" });
  setNavigationEnabled(true);
  return ride;
}
