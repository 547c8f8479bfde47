import { translateFormat, type TextKey } from "../../i18n/translate";
import type { PackEventType } from "./packContest";
import type { PackEvent } from "./packDirector";

const texts: Readonly<Record<PackEventType, TextKey>> = {
  overtake: "Du überholst {name}", overtaken: "{name} überholt dich", pull: "{name} macht Tempo", chase: "{name} setzt nach",
  attack: "{name} greift an", sprint: "{name} sprintet", caught: "{name} ist wieder dran",
};

/** So many seconds after one of its kind, riders have had enough of it. Somebody always gives chase. */
const quietS: Readonly<Partial<Record<PackEventType, number>>> = { chase: 180, pull: 60, overtaken: 120, overtake: 12 };
/** Friends pass each other seldom, and want to know. */
const quietOfFriendsS = 12;

/** Picks from all that goes on in the pack what is worth reading in the saddle. */
export class PackNews {
  readonly #toldS = new Map<PackEventType, number>();
  #friendToldS = -Infinity;

  /** In words; null for what isn't worth reading. Friends are known by their ids. */
  tell({ type, id, name }: PackEvent, timeS: number): string | null {
    return this.#isWorthTelling(type, timeS, id.startsWith("net:")) ? translateFormat(texts[type], { name }) : null;
  }

  #isWorthTelling(type: PackEventType, timeS: number, isFriend: boolean): boolean {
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
