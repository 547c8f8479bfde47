import type { PackEventType } from "./packContest";

/** So many seconds after one of its kind, riders have had enough of it. Somebody always gives chase. */
const quietS: Readonly<Partial<Record<PackEventType, number>>> = { chase: 180, pull: 60, overtaken: 120, overtake: 12 };

/** Picks from all that goes on in the pack what is worth reading in the saddle. */
export class PackNews {
  readonly #toldS = new Map<PackEventType, number>();

  isWorthTelling(type: PackEventType, timeS: number): boolean {
    if (timeS - (this.#toldS.get(type) ?? -Infinity) < (quietS[type] ?? 0)) return false;
    this.#toldS.set(type, timeS);
    return true;
  }
}
