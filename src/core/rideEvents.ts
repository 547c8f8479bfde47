import type { Unsubscribe } from "./emitter";

export type MarkKind = "kom" | "sprint";

/** Events of a ride for which a sound may be played. */
export type RideEvent =
  | { kind: "countdown"; n: 3 | 2 | 1 }
  | { kind: "go" }
  | { kind: "pickup"; big: boolean }
  | { kind: "boost" }
  | { kind: "lastLap" }
  | { kind: "finish"; best: boolean; early: boolean }
  | { kind: "points"; n: number }
  | { kind: "markStart"; mark: MarkKind }
  | { kind: "markEnd"; mark: MarkKind; timeS: number; best: boolean }
  | { kind: "egg" }
  | { kind: "aheadOfBest" }
  /** `all` beats every earlier lap of this course, `ride` only those of this ride. */
  | { kind: "lap"; n: number; timeS: number; record: "all" | "ride" | null }
  | { kind: "draftFound" }
  | { kind: "overtake"; byMe: boolean }
  | { kind: "dodge"; strength: number }
  | { kind: "forkAhead"; distM: number }
  /** 0 is the main road. */
  | { kind: "forkTaken"; dir: -1 | 0 | 1 }
  | { kind: "forkChoice"; dir: -1 | 0 | 1 }
  | { kind: "interval"; ok: boolean }
  | { kind: "laneChange"; dir: -1 | 1 }
  | { kind: "edgeBump"; strength: number };

type Listener = (event: RideEvent) => void;

/** Passes events of a ride to all listeners. One that fails disturbs neither the ride nor the others. */
export class RideEventBus {
  readonly #listeners = new Set<Listener>();

  get size(): number {
    return this.#listeners.size;
  }

  on(listener: Listener): Unsubscribe {
    this.#listeners.add(listener);
    return () => {
      this.#listeners.delete(listener);
    };
  }

  emit(event: RideEvent): void {
    const round = [...this.#listeners];
    for (const listener of round) {
      try {
        listener(event);
      } catch (error) {
        console.warn("Fahrt-Ereignis: Zuhörer fehlgeschlagen", event.kind, error);
      }
    }
  }
}

export const rideEvents = new RideEventBus();
