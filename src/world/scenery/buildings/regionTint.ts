import { Color } from "three";
import type { ModelGeometryOptions } from "../../files/models/modelGeometry";
import type { ThemeId } from "../../records";
import { themePresets } from "../../routes/themes";
import { textHash } from "../../space/random";
import { oldTiles } from "./houseColours";
import { houseDresses } from "./houseDress";

/** Models of houses that stand in several regions. */
const shared = /^(house|shop_small|hs_(fachwerk|bauernhaus|hof|gasthaus|rathaus))/;
const church = /^(church|hs_(dorfkirche|kirche|kapelle))/;
/** Models of houses whose walls are never of boards. */
const plastered = /fachwerk|timber|rathaus|gasthaus/;
const building = /^(house|cabin|cottage|shop|barn|church|hs_)/;
export const isRoof = (part: string): boolean => part.startsWith("dach");

/**
 * Colours of stones by the sea, where cliffs are of chalk and the street's walls are grey: red rock from deserts and
 * yellow walls of yards, which look like stacks of timber, would stand out.
 */
const coastStone: Readonly<Partial<Record<string, number>>> = { nb_felsformation: 0x9a9180, stone_wall_low: 0x85837e };

/**
 * Winter colours for parts that are in bloom or ripe elsewhere. In the snow, boughs of spruce stick in flower boxes,
 * and stalls sell gingerbread, almonds and roast chestnuts.
 */
const winterGoods: Readonly<Partial<Record<string, number>>> = {
  blumen: 0x2c4430,
  frucht_rot: 0x8a5230,
  frucht_gelb: 0xc9a06a,
  frucht_gruen: 0x4e3020,
};

/**
 * Returns how a region paints a model: walls, shutters, timber and roof of a house, on the coast also stones, and in
 * winter what blooms elsewhere. Which of the region's colours a house gets depends on its model.
 */
export function regionTint(region: ThemeId, model: string): ModelGeometryOptions["tint"] {
  const {
    village: { walls, roofs },
  } = themePresets[region];
  const { shutters, beams, cladding, snow } = houseDresses[region];
  const oneOf = (colours: readonly number[]) => colours[textHash(model) % colours.length];
  const boards = cladding?.from === "ground" && cladding.to === "ridge" ? cladding.colours : undefined;
  const isBuilding = building.test(model);
  const ownStone = region === "coast" && Object.hasOwn(coastStone, model) ? coastStone[model] : undefined;
  if (!isBuilding && snow === undefined && ownStone === undefined) return undefined;
  const isShared = shared.test(model);
  const paintOf = (part: string): number | undefined => {
    if (snow !== undefined && Object.hasOwn(winterGoods, part)) return winterGoods[part];
    if (!isBuilding) return ownStone;
    if (isRoof(part) && snow && !model.includes("schnee")) return snow;
    if (!isShared) return undefined;
    if (isRoof(part)) return oneOf(roofs);
    if (part.startsWith("putz_wand")) return oneOf(boards && !plastered.test(model) ? boards : walls);
    if (part.startsWith("laden")) return oneOf(shutters);
    return part.startsWith("fachwerk") ? beams : undefined;
  };
  return (color, { name }) => {
    const paint = paintOf(name);
    if (paint !== undefined) color.setHex(isRoof(name) && paint !== snow ? oldTiles(paint) : paint);
  };
}

/** Models without snow: people and animals shake it off, and some models have their own. */
const isSnowless = /^(pp|an)_|schnee|snow/;

/** Colour of the snow on benches, lamps and roofs in a region's winter; undefined where there is none. */
export function snowOnThings(region: ThemeId, model: string): Color | undefined {
  const { snow } = houseDresses[region];
  return snow === undefined || isSnowless.test(model) ? undefined : new Color(snow);
}

/**
 * Whether no more snow stays on a part: where it lies already, on goods below the awning of a stall, and on the stones
 * around a church's doors and windows, where it would look like gaps.
 */
export function isSheltered(model: string, part: string): boolean {
  return (
    part === "schnee" || (model === "market_stall" ? !part.startsWith("stoff") : church.test(model) && !isRoof(part))
  );
}
