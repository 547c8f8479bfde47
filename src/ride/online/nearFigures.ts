import type { FieldRider } from "../session/rideField";
import type { RemoteRider } from "../riders/remoteRider";

export interface Friend {
  rider: RemoteRider;
  joining: FieldRider;
}

const choosesEveryS = 1;
/** Riders who are drawn keep their figure until somebody else is nearer by this many metres. */
const staysM = 30;

/**
 * Gives the nearest riders a figure in the world, one at a time: fifty may arrive at once, and no frame should wait for
 * that.
 */
export class NearFigures {
  readonly #drawn = new Set<string>();
  #near: readonly Friend[] = [];
  #sinceS = Infinity;
  /** Whether all who should have a figure have one, and nobody else. */
  #isSettled = false;

  constructor(
    private readonly field: { join: (rider: FieldRider) => void; leave: (id: string) => void },
    private readonly most: number,
  ) {}

  has(id: string): boolean {
    return this.#drawn.has(id);
  }

  /** Chooses again in the next step, after somebody came or went. */
  chooseAnew(): void {
    this.#sinceS = Infinity;
  }

  update(stepS: number, friends: Iterable<Friend>, gapM: (rider: RemoteRider) => number): void {
    this.#sinceS += stepS;
    if (this.#sinceS >= choosesEveryS) {
      this.#sinceS = 0;
      this.#isSettled = false;
      const inSight = [...friends].filter(({ rider }) => rider.snapshot.visible || this.#drawn.has(rider.id));
      const away = ({ rider }: Friend) =>
        rider.snapshot.visible ? Math.abs(gapM(rider)) - (this.#drawn.has(rider.id) ? staysM : 0) : Infinity;
      this.#near =
        inSight.length <= this.most ? inSight : inSight.toSorted((a, b) => away(a) - away(b)).slice(0, this.most);
    }
    if (this.#isSettled) return;
    for (const id of this.#drawn) {
      if (this.#near.some(({ rider }) => rider.id === id)) continue;
      this.leave(id);
      return;
    }
    const next = this.#near.find(({ rider }) => !this.#drawn.has(rider.id));
    this.#isSettled = !next;
    if (!next) return;
    this.#drawn.add(next.rider.id);
    this.field.join(next.joining);
  }

  leave(id: string): void {
    if (this.#drawn.delete(id)) this.field.leave(id);
  }
}
