import { translateFormat, type TextKey } from "../../i18n/translate";
import type { PackEventType } from "./packContest";
import type { PackEvent } from "./packDirector";

const texts = {
  overtake: "Du überholst {name}",
  overtaken: "{name} überholt dich",
  pull: "{name} macht Tempo",
  chase: "{name} setzt nach",
  attack: "{name} greift an",
  sprint: "{name} sprintet",
  caught: "{name} ist wieder dran",
} as const satisfies Record<PackEventType, TextKey>;

/** Seconds without more news of friends: two who ride side by side pass each other again and again. */
const quietOfFriendsS = 12;

/** Turns what goes on in the pack into messages for the rider. */
export class PackNews {
  #friendToldS = -Infinity;

  /**
   * Returns the message; null for friends, whose ids begin with `net:`, if the last one about them was a moment ago.
   */
  tell({ type, id, name }: PackEvent, timeS: number): string | null {
    if (id.startsWith("net:")) {
      if (timeS - this.#friendToldS < quietOfFriendsS) return null;
      this.#friendToldS = timeS;
    }
    return translateFormat(texts[type], { name });
  }
}
