import type { PackEventType } from "./packContest";

/** So many seconds after one of its kind, riders have had enough of it. Somebody always gives chase. */
const quietS: Readonly<Partial<Record<PackEventType, number>>> = { chase: 180, pull: 60, overtaken: 120, overtake: 12 };
/** Friends pass each other seldom, and want to know. */
const quietOfFriendsS = 12;

/** Picks from all that goes on in the pack what is worth reading in the saddle. */
export class PackNews {
  readonly #toldS = new Map<PackEventType, number>();
  #friendToldS = -Infinity;

  isWorthTelling(type: PackEventType, timeS: number, isFriend = false): boolean {
    if (isFriend) {
      if (timeS - this.#friendToldS < quietOfFriendsS) return false;
      this.#friendToldS = timeS;
      return true;
    }
    if (timeS - (this.#toldS.get(type) ?? -Infinity) < (quietS[type] ?? 0)) return false;
    this.#toldS.set(type, timeS);
    return true;
  }
}
