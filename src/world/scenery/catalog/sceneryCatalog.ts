import { animals } from "./animals";
import type { CatalogEntry } from "./catalogEntry";
import { conifers } from "./conifers";
import { deciduousTrees } from "./deciduousTrees";
import { farmProps } from "./farmProps";
import { generalProps } from "./generalProps";
import { houses } from "./houses";
import { natureProps } from "./natureProps";
import { people } from "./people";
import { plants } from "./plants";
import { roadProps } from "./roadProps";
import { rocks } from "./rocks";
import { southProps } from "./southProps";

/** All models of the landscape worlds. Their order counts: whoever draws by weight walks along it. */
export const sceneryCatalog: readonly CatalogEntry[] = [
  ...generalProps,
  ...deciduousTrees,
  ...conifers,
  ...plants,
  ...rocks,
  ...farmProps,
  ...roadProps,
  ...animals,
  ...houses,
  ...people,
  ...southProps,
  ...natureProps,
];

const byName = new Map(sceneryCatalog.map((entry) => [entry.name, entry]));

export function lookupCatalogEntry(name: string): CatalogEntry | undefined {
  return byName.get(name);
}
