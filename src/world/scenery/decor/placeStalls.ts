import { hash3 } from "../../space/random";
import { variantSpec } from "../catalog/modelSpec";
import { propModels } from "../catalog/propModels";
import { stallsOf } from "../catalog/stallGoods";
import { pickSeeded } from "../placement/draws";
import { type HousePlot, placeBeside } from "../placement/housePlot";
import type { SectionPlacer } from "../placement/sectionPlacer";

/** Distance from a stall's middle to who sells there, and to who buys. */
const [sellerM, buyerM] = [-1.02, 1.2];
/** Models of people who suit a market: seen from afar, their hands before the chest seem to hold what they buy. */
const calm = ["pp_fan_clap_f", "pp_fan_clap_m", "pp_fan_stand_f"];

/** Three stalls in a row with what the region sells, and the people of a market. */
export function placeStalls(placer: SectionPlacer, row: Pick<HousePlot, "x" | "z" | "yaw">, everyM: number): void {
  const {
    world: { theme },
    isLow,
  } = placer;
  const { name, h } = propModels.market;
  const seed = Math.round(row.x) + 31 * Math.round(row.z);
  for (const [stall, variant] of stallsOf(theme.id).entries()) {
    const alongM = (stall - 1) * everyM;
    if (!placer.put(variant > 0 ? variantSpec(name, variant, h!).name : name, ...placeBeside(row, alongM, 0), row.yaw))
      return;
    const meet = (who: number, besideM: number, aheadM: number) => {
      const key = 1 + Math.abs(seed * 17 + stall * 5 + who);
      const [x, z] = placeBeside(row, alongM + besideM, aheadM);
      const turn = 0.7 * (hash3(key, 1, 47) - 0.5);
      placer.person({
        name: pickSeeded(calm, key, 2, 48)!,
        x,
        z,
        yaw: row.yaw + turn + (aheadM > 0 ? Math.PI : 0),
        scale: 0.94 + 0.12 * hash3(key, 3, 49),
        key,
        isBehind: aheadM < 0,
        ...(!isLow && { clip: "Idle" }),
      });
    };
    meet(0, 0.5 * (hash3(seed, stall, 50) - 0.5), sellerM);
    const buyers = Math.floor((isLow ? 1.4 : 2.8) * hash3(seed, stall, 51));
    for (let buyer = 1; buyer <= buyers; buyer++)
      meet(
        buyer,
        1.1 * (buyer - 1.5) + 0.4 * (hash3(seed, stall, 51 + buyer) - 0.5),
        buyerM + 0.3 * hash3(seed, buyer, 55),
      );
  }
}
