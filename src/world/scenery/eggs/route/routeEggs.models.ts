import { eggModel } from "../eggModel";
import { buildBigBike } from "./bigBike";
import { buildEggCows } from "./cows";
import { buildKmGnome } from "./kmGnome";
import { buildTandemBear } from "./tandemBears";
import { buildWhale } from "./whale";

export default [
  eggModel("bigBike", buildBigBike, [0, 3, 6]),
  eggModel("tandemBear", buildTandemBear, [0, 0.3, 0.6]),
  eggModel("cows", buildEggCows, [0, 1, 8]),
  eggModel("whale", buildWhale, [0.64, 1, 5], true),
  eggModel("kmGnome", (spot, context) => buildKmGnome(spot, context, "42"), [0, 0.7, 2]),
];
