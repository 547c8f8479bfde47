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

/** Whether a controller of this name has buttons to move with: a click only shifts. */
export const canMove = (name: string): boolean => !/click/i.test(name);

export const hasPad = ({ controllers }: Pick<TrainerHub, "controllers">): boolean =>
  controllers.some(({ state, name }) => state === "connected" && canMove(name));

/** Whether there is one to hold: the keyboard plays the simulated ones. */
export const hasRealPad = ({ controllers }: Pick<TrainerHub, "controllers">): boolean =>
  hasPad({ controllers: controllers.filter(({ kind }) => kind !== "sim") });

/** Passes on what the rider does with the controllers while the component is shown. A handler that gives true keeps the press from all others. */
export function useHubAction(handler: (action: ControllerAction) => boolean | void): void {
  const newest = useEffectEvent(handler);
  useEffect(() => trainerHub.takeActions((action) => newest(action) === true), []);
}
