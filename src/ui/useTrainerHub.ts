import { useEffect, useEffectEvent, useSyncExternalStore } from "react";
import type { ControllerAction } from "../core/records";
import { trainerHub, type TrainerHub } from "../core/trainerHub";

const listen = (notify: () => void) => trainerHub.onChange.on(notify);
const version = () => trainerHub.snapshotVersion;

/** Draws the component anew, at most once per frame, when devices, settings or live values change. */
export function useTrainerHub(): TrainerHub {
  useSyncExternalStore(listen, version);
  return trainerHub;
}

/** Draws the component anew only when what `read` gives is another value. The live ones change four times a second. */
export function useHubValue<T>(read: (hub: TrainerHub) => T): T {
  return useSyncExternalStore(listen, () => read(trainerHub));
}

export const hasTrainer = ({ trainer }: Pick<TrainerHub, "trainer">): boolean => trainer?.state === "connected";

/** Whether a controller has buttons to move with: a click only shifts. */
export const hasPad = ({ controllers }: Pick<TrainerHub, "controllers">): boolean =>
  controllers.some(({ state, name }) => state === "connected" && !/click/i.test(name));

let isTaken = false;

/**
 * One press reaches the navigation first and then every screen. Whoever pauses or resumes a ride with it calls this, and nobody hears the rest:
 * else "Continue" would also confirm something in the ride behind it.
 */
export function takeAction(): void {
  isTaken = true;
  queueMicrotask(() => { isTaken = false; });
}

/** Passes on what the rider does with the controllers while the component is shown. */
export function useHubAction(handler: (action: ControllerAction) => void): void {
  const newest = useEffectEvent(handler);
  useEffect(() => trainerHub.onAction.on((action) => { if (!isTaken) newest(action); }), []);
}
