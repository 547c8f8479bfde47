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

/** Two friends side by side pass each other again and again. */
const quietOfFriendsS = 12;

/** What goes on in the pack, for somebody in the saddle. */
export class PackNews {
  #friendToldS = -Infinity;

  /** In words; null when friends were told of a moment ago. They are known by their ids. */
  tell({ type, id, name }: PackEvent, timeS: number): string | null {
    if (id.startsWith("net:")) {
      if (timeS - this.#friendToldS < quietOfFriendsS) return null;
      this.#friendToldS = timeS;
    }
    return translateFormat(texts[type], { name });
  }
}
