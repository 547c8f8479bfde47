import { cityModel } from "../../../../../tests/tools/cityModel";
import { severinSize } from "../../sites/severinBridge";
import { buildDeutzBridge } from "./buildDeutzBridge";
import { buildHohenzollernBridge } from "./buildHohenzollernBridge";
import { buildSeverinBridge } from "./buildSeverinBridge";

const river = (bankM: number, waterM: number) => ({
  wasserY: waterM,
  bodenY: (along: number) => (Math.abs(along) > bankM ? -0.3 : waterM - 1.6),
});

export default [
  cityModel(
    "hohenzollern",
    ({ kit }, detail) =>
      buildHohenzollernBridge({
        detail,
        mats: kit.rhein,
        ...river(112, -7),
        seed: 7,
        boegen: [100, 116, 100],
        widerlager: 7,
        pflaster: kit.ground,
      }),
    { upM: 7 },
  ),
  cityModel(
    "severin",
    ({ kit }, detail) => buildSeverinBridge({ detail, mats: kit.rhein, ...river(112, -11), ...severinSize }),
    { upM: 11 },
  ),
  cityModel(
    "deutz",
    ({ kit }, detail) => buildDeutzBridge({ detail, mats: kit.rhein, ...river(112, -7), felder: [68, 104, 68] }),
    { upM: 7 },
  ),
];
