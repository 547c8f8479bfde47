import { useEffect, useEffectEvent, useSyncExternalStore } from "react";
import type { ControllerAction } from "../core/records";
import { trainerHub, type TrainerHub } from "../core/trainerHub";

const listen = (notify: () => void) => trainerHub.onChange.on(notify);
const version = () => trainerHub.snapshotVersion;

/** Re-renders the component, at most once per frame, when devices, settings or live values change. */
export function useTrainerHub(): TrainerHub {
  useSyncExternalStore(listen, version);
  return trainerHub;
}

/**
 * Re-renders the component only when the value that `read` returns has changed. Live values change four times a second.
 */
export function useHubValue<T>(read: (hub: TrainerHub) => T): T {
  return useSyncExternalStore(listen, () => read(trainerHub));
}

export const hasTrainer = ({ trainer }: Pick<TrainerHub, "trainer">): boolean => trainer?.state === "connected";

/** Whether a controller of this name has buttons to move with. Those called "Click" only shift. */
export const canMove = (name: string): boolean => !/click/i.test(name);

export const hasPad = ({ controllers }: Pick<TrainerHub, "controllers">): boolean =>
  controllers.some(({ state, name }) => state === "connected" && canMove(name));

/** Whether a real controller with buttons to move with is connected, not just one that the keyboard simulates. */
export const hasRealPad = ({ controllers }: Pick<TrainerHub, "controllers">): boolean =>
  hasPad({ controllers: controllers.filter(({ kind }) => kind !== "sim") });

/**
 * Passes on what the rider does with the controllers while the component is shown. A handler that gives true keeps the
 * press from all others.
 */
export function useHubAction(handler: (action: ControllerAction) => boolean | void): void {
  const newest = useEffectEvent(handler);
  useEffect(() => trainerHub.takeActions((action) => newest(action) === true), []);
}
