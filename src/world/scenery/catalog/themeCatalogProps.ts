import type { ThemeId } from "../../records";
import type { CatalogEntry } from "./catalogEntry";
import { type PlacementGroup, placementGroups } from "./placementGroups";
import type { PropSpec } from "./propSpec";

/** What villages, farms and pastures of a theme may take from the catalog. */
export interface ThemeCatalogProps extends Readonly<
  Record<
    | "lamps"
    | "benches"
    | "houses"
    | "farmhouses"
    | "barns"
    | "churches"
    | "fences"
    | "pasture"
    | "mailboxes"
    | "square",
    readonly PropSpec[]
  >
> {
  animals: readonly CatalogEntry[];
}

const known = new Map<ThemeId, ThemeCatalogProps>();

export function themeCatalogProps(theme: ThemeId): ThemeCatalogProps {
  let props = known.get(theme);
  if (!props) known.set(theme, (props = propsOf(theme)));
  return props;
}

function propsOf(theme: ThemeId): ThemeCatalogProps {
  const rows = (group: PlacementGroup) => placementGroups(theme).get(group) ?? [];
  const specs = (entries: readonly CatalogEntry[]) =>
    entries.map(({ name, heightM }): PropSpec => ({ name, h: heightM }));
  return {
    lamps: specs(rows("lamp")),
    benches: specs(rows("bench")),
    houses: specs(rows("house")),
    farmhouses: specs(rows("house").filter(({ category }) => category === "farmhouse")),
    barns: specs(rows("barn")),
    churches: specs(rows("church")),
    fences: specs(rows("garden")),
    pasture: specs(rows("pasture")),
    mailboxes: specs(rows("mailbox")),
    square: specs(rows("square")),
    animals: rows("animal"),
  };
}
