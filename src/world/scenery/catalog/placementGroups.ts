import type { ThemeId } from "../../records";
import type { CatalogCategory, CatalogEntry } from "./catalogEntry";
import { natureProps } from "./natureProps";
import { people } from "./people";
import { sceneryCatalog } from "./sceneryCatalog";
import { isInTheme } from "./themeCatalog";

export type PlacementGroup =
  | "people"
  | "nord"
  | "sued"
  | "roadside"
  | "kmstone"
  | "village"
  | "busstop"
  | "mailbox"
  | "square"
  | "park"
  | "event"
  | "jetty"
  | "buoy"
  | "pasture"
  | "bale"
  | "field"
  | "farmExtra"
  | "farmTower"
  | "turbine"
  | "fieldTile"
  | "orchard"
  | "station"
  | "townhall"
  | "garden"
  | "lamp"
  | "bench"
  | "house"
  | "barn"
  | "church"
  | "boat"
  | "vehicle"
  | "mill"
  | "animal";

const named: Partial<Record<PlacementGroup, string>> = {
  roadside: "pr_picnic_table pr_signpost fa_beehives tree_stump",
  kmstone: "pr_km_stone",
  village: "pr_bin pr_bike_rack pr_flag_pole",
  busstop: "pr_bus_stop",
  mailbox: "pr_mailbox",
  square: "pr_fountain",
  park: "pr_gazebo",
  event: "pr_barrier_crowd pr_barrier_stripe pr_flag_feather pr_tent_canopy pr_grandstand",
  jetty: "pr_jetty",
  buoy: "pr_buoy pr_buoy_ball",
  pasture: "pr_fence_split pr_fence_wire",
  bale: "pr_hay_round pr_hay_wrapped pr_hay_square fa_bale_round fa_bale_wrapped fa_bale_square fa_bale_stack fa_bale_round_group",
  field: "fa_scarecrow",
  farmExtra: "fa_greenhouse fa_polytunnel",
  farmTower: "fa_grain_bin fa_grain_bins fa_silo_tower fa_water_tower",
  turbine: "fa_wind_turbine",
  fieldTile: "fa_field_wheat fa_field_rapeseed fa_field_corn fa_field_sunflower fa_field_lavender fa_vineyard_block",
  orchard: "fa_orchard_row fa_orchard_row_bloom",
  station: "hs_bahnhof",
  townhall: "hs_rathaus",
  sued:
    "nb_felsnadel nb_holzstoss nb_brunnentrog nb_heustadel nb_huetten nb_unterstand nb_gipfelkreuz nb_kanu nb_kajak nb_anker nb_schirm_rot nb_schirm_blau " +
    "nb_schirm_liegen nb_liege nb_fass nb_kiste nb_kiste_gross nb_treibholz_a nb_treibholz_b nb_aeste nb_sukkulente nb_wuestenstein nb_fels_ueberhang " +
    "nb_felsformation nb_windpumpe nb_pickup_alt nb_pickup nb_karren_kaputt nb_handkarren nb_leiterwagen_b nb_kugelkaktus nb_opuntie_b nb_kaktus_bluete " +
    "nb_aloe nb_fels_rot_gruppe nb_wuestenbrocken nb_schubkarre nb_heuhaufen nb_garbe nb_hofgefluegel nb_kuerbis nb_ziehbrunnen nb_huehnerstall nb_geroell " +
    "nb_felsspitzen nb_klippe_rot nb_rinderschaedel nb_steppenroller nb_wasserturm nb_fischeimer nb_strandpavillon nb_sandburg nb_fischerhuette " +
    "nb_duenengras_a nb_duenengras_b nb_tau nb_vogelscheuche nb_saguaro nb_kaktus_saeule nb_kaktus_arm nb_orgelkaktus nb_josuabaum_a nb_josuabaum_b " +
    "nb_yucca nb_yucca_b nb_chalet nb_wrack nb_lok nb_kohlewagen nb_wagen nb_gleis nb_ballon_bunt nb_ballon_streifen",
};
/** Models without a group: some are placed by their name. */
const unplaced = ["pr_arch_finish", "pr_guardrail", "pr_lighthouse", "fa_vine_row"];

const ofCategory: Partial<Record<CatalogCategory, PlacementGroup>> = {
  lamp: "lamp",
  bench: "bench",
  house: "house",
  farmhouse: "house",
  hut: "house",
  barn: "barn",
  church: "church",
  fence: "garden",
  prop: "roadside",
  boat: "boat",
  vehicle: "vehicle",
  crop: "bale",
  windmill: "mill",
  animal: "animal",
};

const byName = new Map<string, PlacementGroup | undefined>([
  ...unplaced.map((name) => [name, undefined] as const),
  ...Object.entries(named).flatMap(([group, names]) =>
    names.split(" ").map((name) => [name, group as PlacementGroup] as const),
  ),
  ...natureProps.filter(({ category }) => category !== "rock").map(({ name }) => [name, "nord"] as const),
  ...people.map(({ name }) => [name, "people"] as const),
]);

function groupOf({ name, category }: CatalogEntry): PlacementGroup | undefined {
  if (byName.has(name)) return byName.get(name);
  return /hedge|hecke/i.test(name) ? "garden" : ofCategory[category];
}

export type PlacementGroups = ReadonlyMap<PlacementGroup, readonly CatalogEntry[]>;
const groups = new Map<ThemeId, PlacementGroups>();

/** What may be placed in a theme, by the purpose that it serves there; each list in the catalog's order. */
export function placementGroups(theme: ThemeId): PlacementGroups {
  const known = groups.get(theme);
  if (known) return known;
  const found = new Map<PlacementGroup, CatalogEntry[]>();
  for (const entry of sceneryCatalog) {
    const group = isInTheme(entry, theme) ? groupOf(entry) : undefined;
    if (!group) continue;
    if (!found.has(group)) found.set(group, []);
    found.get(group)!.push(entry);
  }
  groups.set(theme, found);
  return found;
}

/**
 * Files for what stands beside the road, without the tiles of fields and people: `vegetationModelNames` and
 * `peopleModelNames` have those.
 */
export function sceneryModelNames(theme: ThemeId): string[] {
  return [...placementGroups(theme)].flatMap(([group, entries]) =>
    group === "fieldTile" || group === "people" ? [] : entries.map(({ name }) => name),
  );
}
