import type { MarksRidden } from "../progress/progressRecord";
import type { RideHead, RideSample } from "../records";
import { sliceKey, sliceKeys, write } from "./rideDatabase";

/** A few seconds of a ride that isn't over yet. */
export interface RideSlice {
  ride: RideHead;
  /** Number of seconds before this slice. */
  fromS: number;
  samples: readonly RideSample[];
  /** The marks that were ridden, with the results that are new since the slice before. */
  marks?: MarksRidden;
}

/** Where running rides are kept. */
export interface RunningRides {
  /** Marks a ride as running, so that no other tab takes it for a lost one. Returns a function that ends this. */
  hold: (rideId: string) => () => void;
  keep: (slice: RideSlice) => Promise<void>;
  drop: (rideId: string) => Promise<void>;
}

export const dropSlices = (rideId: string): Promise<void> =>
  write((store) => {
    store("rideData").delete(sliceKeys(rideId));
  }, "relaxed");

export const lockName = (rideId: string): string => `tarnwell.ride/${rideId}`;

/** Undefined in browsers without locks, where tabs can't tell which rides are still running. */
export const runningRides: RunningRides | undefined = globalThis.navigator?.locks && {
  hold(rideId) {
    let letGo = () => {};
    const isOver = new Promise<void>((resolve) => {
      letGo = resolve;
    });
    void navigator.locks.request(lockName(rideId), () => isOver).catch(() => {});
    return letGo;
  },
  keep: (slice) =>
    write((store) => {
      store("rideData").put({ id: sliceKey(slice.ride.id, slice.fromS), ...slice });
    }, "relaxed"),
  drop: dropSlices,
};
