import type { ThemeId } from "../../records";
import { assetAllowedInTheme } from "./climate";
import type { HerdSpec } from "./herds";
import { propModels as prop } from "./propModels";
import type { PropSpec } from "./propSpec";

/**
 * Models for a theme's villages, farms and roadsides. They are picked by their place in these lists, so one that is
 * listed twice comes twice as often.
 */
export interface ThemeDecorKit {
  lamp: PropSpec;
  bench: PropSpec;
  garden?: PropSpec;
  houses: readonly PropSpec[];
  /** Whether its villages may have the plain church. */
  church: boolean;
  barn?: PropSpec;
  farm?: { barn: PropSpec; silo?: PropSpec; extra: readonly PropSpec[] };
  square: readonly PropSpec[];
  roadside: readonly PropSpec[];
  herds: readonly HerdSpec[];
  /** Whether pastures have fences. */
  pens: boolean;
  logs: readonly PropSpec[];
  hay: boolean;
  boats: boolean;
}

const plain = { church: false, pens: false, hay: false, boats: false, logs: [] } as const;
const herd = (def: PropSpec, perKm: number, min: number, max: number): HerdSpec => ({ def, perKm, min, max });

export const themeDecorKits: Readonly<Record<ThemeId, ThemeDecorKit>> = {
  lake: {
    ...plain,
    lamp: prop.lamp,
    bench: prop.bench,
    garden: prop.hedge,
    houses: [prop.suburbA, prop.suburbC],
    farm: { barn: prop.barnSmall, silo: prop.silo, extra: [] },
    square: [prop.fountain],
    roadside: [prop.picnic, prop.signpost],
    herds: [herd(prop.sheep, 0.6, 4, 9)],
  },
  hills: {
    ...plain,
    lamp: prop.lamp,
    bench: prop.bench,
    garden: prop.hedge,
    houses: [prop.timber],
    farm: { barn: prop.barnSmall, silo: prop.silo, extra: [] },
    square: [prop.well],
    roadside: [prop.signpost, prop.picnic],
    herds: [herd(prop.sheep, 0.78, 4, 9), herd(prop.cow, 0.25, 3, 6)],
    logs: [prop.log],
  },
  alpine: {
    ...plain,
    lamp: prop.lamp,
    bench: prop.bench,
    garden: prop.hedge,
    houses: [prop.cabin, prop.timber],
    square: [prop.well],
    roadside: [prop.signpost, prop.picnic],
    herds: [herd(prop.sheep, 0.6, 4, 9), herd(prop.cow, 0.45, 3, 6)],
    logs: [prop.log, prop.logPile],
  },
  coast: {
    ...plain,
    lamp: prop.lantern,
    bench: prop.benchWood,
    garden: prop.picket,
    houses: [prop.beachHut, prop.beachShack, prop.suburbA, prop.suburbB],
    church: true,
    square: [prop.fountain, prop.market],
    roadside: [prop.signpost, prop.picnic],
    herds: [herd(prop.sheep, 0.2, 3, 6)],
    boats: true,
  },
  vineyard: {
    ...plain,
    lamp: prop.lantern,
    bench: prop.benchWood,
    houses: [prop.cottage],
    church: true,
    barn: prop.barnOpen,
    farm: { barn: prop.barnOpen, extra: [prop.well] },
    square: [prop.fountain, prop.well, prop.market],
    roadside: [prop.signpost, prop.picnic],
    herds: [herd(prop.sheep, 0.15, 3, 7), herd(prop.horse, 0.1, 2, 3)],
    hay: true,
  },
  canyon: {
    ...plain,
    lamp: prop.lampB,
    bench: prop.benchWood,
    houses: [prop.shop, prop.suburbA],
    barn: prop.barnOpen,
    farm: { barn: prop.barnOpen, silo: prop.silo, extra: [] },
    square: [prop.well, prop.market],
    roadside: [prop.signpost],
    herds: [herd(prop.horse, 0.25, 2, 4), herd(prop.cow, 0.15, 2, 5)],
  },
  winter: {
    ...plain,
    lamp: prop.lantern,
    bench: prop.benchWood,
    houses: [prop.cabin, prop.timber, prop.cabin],
    church: true,
    barn: prop.barnSmall,
    square: [prop.well],
    roadside: [prop.signpost, prop.mailbox],
    herds: [herd(prop.horse, 0.1, 2, 3)],
    logs: [prop.logPile, prop.log],
  },
  farmland: {
    ...plain,
    lamp: prop.lamp,
    bench: prop.bench,
    garden: prop.picket,
    houses: [prop.suburbA, prop.suburbB, prop.suburbC, prop.timber],
    barn: prop.barn,
    farm: { barn: prop.barn, silo: prop.silo, extra: [prop.coop, prop.pumpkin] },
    square: [prop.fountain, prop.well],
    roadside: [prop.mailbox, prop.signpost],
    herds: [herd(prop.cow, 0.9, 3, 7), herd(prop.horse, 0.35, 2, 4), herd(prop.sheep, 0.45, 4, 8)],
    pens: true,
    hay: true,
  },
};

/** Those of the theme's own herds that its climate allows. */
export function themeHerds(theme: ThemeId): HerdSpec[] {
  return themeDecorKits[theme].herds.filter(({ def }) => assetAllowedInTheme(def.name, theme));
}

export const logsPerKm = 1.5;
export const roadsidePerKm = 0.6;
export const hayPerKm = 1.2;
export const boatsPerKm = 2.5;
