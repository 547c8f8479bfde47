import { parseJson } from "../../core/json";
import { finiteOr } from "../../core/numbers";
import { storageGet, storageSet } from "../../core/storage";
import { flag } from "../../core/storedFields";
import type { RouteEntry } from "../../world/records";
import { routeCatalog } from "../../world/routes/catalog";

const storageKey = "quenmark.world.select.v1";
const mostBots = 8;

/** What a rider has chosen for the next ride. */
export interface WorldSelection {
  routeId: string;
  laps: number;
  /** Computer riders that come along, 0 to 8. */
  bots: number;
  ghost: boolean;
  rings: boolean;
  quality: "auto";
}

/** Returns the wanted number of laps, or the route's first one if it doesn't offer that. */
export const normalizeLaps = ({ loop, laps }: Pick<RouteEntry, "loop" | "laps">, wanted: number): number =>
  loop && laps.includes(wanted) ? wanted : (laps[0] ?? 1);

export const loadWorldSelection = (): WorldSelection => repaired(parseJson(storageGet(storageKey)));
export const saveWorldSelection = (selection: WorldSelection): void =>
  storageSet(storageKey, JSON.stringify(selection));

/** Replaces stored values that aren't valid: routes come and go, and somebody may have edited them. */
function repaired(value: unknown): WorldSelection {
  const stored = (typeof value === "object" && value !== null ? value : {}) as Partial<
    Record<keyof WorldSelection, unknown>
  >;
  const route = routeCatalog.find(({ id }) => id === stored.routeId) ?? routeCatalog[0];
  const bots = finiteOr(stored.bots, -1);
  return {
    routeId: route.id,
    laps: normalizeLaps(route, Math.round(finiteOr(stored.laps, 1))),
    bots: bots >= 0 && bots <= mostBots ? Math.round(bots) : 4,
    ghost: flag(true)(stored.ghost),
    rings: flag(false)(stored.rings),
    quality: "auto",
  };
}
