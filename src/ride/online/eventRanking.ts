import { cleanRiderName, sortGroupResults, type GroupResultRow } from "../../core/groupResults";
import { clamp, roundTo } from "../../core/numbers";
import { translate } from "../../i18n/translate";
import type { BotResult } from "../../online/groups/event/eventResults";
import type { BotRider } from "../riders/botRider";

/** Who has arrived in an event: people as the service lists them, computer riders as this program sees them. */
export class EventRanking {
  #results: readonly GroupResultRow[] = [];
  #bots: readonly BotResult[] = [];
  /** Where each rider was in the step before. */
  readonly #wereM = new Map<string, number>();

  constructor(private readonly onChange: (results: readonly GroupResultRow[]) => void) {}

  get results(): readonly GroupResultRow[] { return this.#results; }
  get bots(): readonly BotResult[] { return this.#bots; }

  set(results: readonly GroupResultRow[]): void {
    this.#results = results;
    this.onChange(results);
  }

  /** Without a connection, nobody else ranks the rider. */
  addSelf(name: string, timeS: number, late: boolean): void {
    const others = this.#results.filter(([id]) => id !== "self");
    this.set(sortGroupResults([...others, ["self", cleanRiderName(name || translate("Du")), roundTo(timeS, 0.001), late ? 1 : 0]]));
  }

  /** After a step that ended at `timeS` of the event. Whoever crossed the line within it did so a little earlier. */
  watch(bots: readonly BotRider[], stepS: number, timeS: number, late: boolean, totalM: number): void {
    for (const { id, name, snapshot: { distM, finished } } of bots) {
      const byM = distM - (this.#wereM.get(id) ?? distM);
      this.#wereM.set(id, distM);
      if (!finished || this.#bots.some((result) => result.id === id)) continue;
      const overS = byM > 0 ? stepS * clamp((distM - totalM) / byM, 0, 1) : 0;
      this.#bots = [...this.#bots, { id, name, timeS: roundTo(timeS - overS, 0.001), late }];
      this.onChange([...this.#results]);
    }
  }
}
