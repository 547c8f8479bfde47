import { cleanRiderName, sortGroupResults, type GroupResultRow } from "../../core/groupResults";
import { clamp, roundTo } from "../../core/numbers";
import { translate } from "../../i18n/translate";
import type { BotResult } from "../../online/groups/event/eventResults";
import type { BotRider } from "../riders/botRider";

/** Who has arrived in an event: people as the service lists them, computer riders as this program sees them. */
export class EventRanking {
  #results: readonly GroupResultRow[] = [];
  #self: GroupResultRow | undefined;
  #bots: readonly BotResult[] = [];
  /** Where each rider was in the step before. */
  readonly #wereM = new Map<string, number>();

  constructor(private readonly onChange: (results: readonly GroupResultRow[]) => void) {}

  get results(): readonly GroupResultRow[] {
    return this.#results;
  }
  get bots(): readonly BotResult[] {
    return this.#bots;
  }

  /** Takes over the service's list, and adds the rider as long as it lacks them. */
  set(listed: readonly GroupResultRow[], ownIds?: ReadonlySet<string>): void {
    this.#results =
      !this.#self || listed.some(([id]) => ownIds?.has(id)) ? listed : sortGroupResults([...listed, this.#self]);
    this.onChange(this.#results);
  }

  /** The connection may be lost or hang: until the service ranks the rider, this program does. */
  addSelf(name: string, timeS: number, late: boolean): void {
    this.#self = ["self", cleanRiderName(name || translate("Du")), roundTo(timeS, 0.001), late ? 1 : 0];
    this.set(this.#results);
  }

  /**
   * Notices computer riders who crossed the line in the last step, which ended at `timeS` of the event. Their times are
   * those of the crossing itself.
   */
  watch(bots: readonly BotRider[], stepS: number, timeS: number, late: boolean, totalM: number): void {
    for (const {
      id,
      name,
      snapshot: { distM, finished },
    } of bots) {
      const byM = distM - (this.#wereM.get(id) ?? distM);
      this.#wereM.set(id, distM);
      if (!finished || this.#bots.some((result) => result.id === id)) continue;
      const overS = byM > 0 ? stepS * clamp((distM - totalM) / byM, 0, 1) : 0;
      this.#bots = [...this.#bots, { id, name, timeS: roundTo(timeS - overS, 0.001), late }];
      this.onChange([...this.#results]);
    }
  }
}
