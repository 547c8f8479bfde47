import type { ThemeId } from "../../records";

/** Groups of things, by where a walker expects them. */
export type NatureGroup =
  | "waldrand"
  | "polter"
  | "hochsitz"
  | "futter"
  | "kreuz"
  | "rast"
  | "huette"
  | "haus"
  | "dorf"
  | "winzer"
  | "stange"
  | "schneewall"
  | "lese"
  | "weinberghaus"
  | "ufer"
  | "schuppen"
  | "see"
  | "blickfang";

const models: Readonly<Record<NatureGroup, string>> = {
  waldrand: "na_baumstumpf_a na_baumstumpf_b na_baumstumpf_schnee na_totholz na_totholz_schnee",
  polter: "na_polter na_polter_schnee",
  hochsitz: "na_hochsitz",
  futter: "na_futterkrippe",
  kreuz: "na_wegkreuz na_bildstock",
  rast: "na_bank_bemalt na_picknick na_bank_schnee",
  huette: "na_schutzhuette na_schutzhuette_schnee",
  haus: "na_brennholz na_brennholz_schnee na_schlitten na_schlitten_lang",
  dorf: "na_schneemann na_schneemann_b",
  winzer: "na_weinfass na_weinfass_liegend na_weinfass_bank na_kelter",
  stange: "na_schneestange",
  schneewall: "na_schneehaufen",
  lese: "na_traubenkisten na_handkarren na_rebpfaehle",
  weinberghaus: "na_weinberghaus",
  ufer: "na_feuerstelle na_kanu_ufer na_rettungsring",
  schuppen: "na_bootsschuppen",
  see: "na_kanu na_badeinsel",
  blickfang: "na_seepavillon na_christbaum na_riesenfass na_schaeferwagen",
};

/** The group of each model. */
export const natureGroupOf: ReadonlyMap<string, NatureGroup> = new Map(
  Object.entries(models).flatMap(([group, names]) =>
    names.split(" ").map((name) => [name, group as NatureGroup] as const),
  ),
);

/** How many things of a group stand along a kilometre of road. Groups without an entry have rules of their own. */
export const natureDensity: Partial<Record<NatureGroup, Partial<Record<ThemeId, number>>>> = {
  polter: { hills: 0.9, lake: 0.5, winter: 0.6 },
  waldrand: { hills: 5, lake: 4, winter: 3, vineyard: 1 },
  hochsitz: { hills: 0.45, lake: 0.25, winter: 0.3 },
  futter: { hills: 0.15, winter: 0.35 },
  kreuz: { hills: 0.3, lake: 0.15, winter: 0.25, vineyard: 0.45 },
  rast: { hills: 0.6, lake: 0.8, winter: 0.4, vineyard: 0.4 },
  huette: { hills: 0.2, lake: 0.12, winter: 0.15 },
  schneewall: { winter: 6 },
  lese: { vineyard: 2.2 },
  weinberghaus: { vineyard: 0.35 },
  ufer: { lake: 1.4 },
  schuppen: { lake: 0.3 },
  see: { lake: 1.2 },
};

export interface EyeCatcherModel {
  name: string;
  /** Radius of the room that it takes. */
  r: number;
  /** Whether its floor is level, on masonry where the land falls away. */
  isBuilding?: true;
}

/** The sights that some regions show once, beside the straightest stretch that has room. */
export const eyeCatcherModels: Partial<Record<ThemeId, EyeCatcherModel>> = {
  lake: { name: "na_seepavillon", r: 3.4, isBuilding: true },
  winter: { name: "na_christbaum", r: 3 },
  vineyard: { name: "na_riesenfass", r: 5, isBuilding: true },
  hills: { name: "na_schaeferwagen", r: 4.5 },
};
