import { eggLandmarkKinds, waterCuriosities } from "../../routes/landmarks";
import { eggModel } from "./eggModel";
import { landmarkEggBuilders } from "./landmarkEggs";

const moving = ["duck", "seaSerpent", "ufo"];

export default eggLandmarkKinds.map((kind) =>
  eggModel(
    kind,
    landmarkEggBuilders[kind],
    moving.includes(kind) ? [0, 1, 3] : undefined,
    waterCuriosities.includes(kind),
  ),
);
