import { cityModel } from "../../../../tests/tools/cityModel";
import { cableCar } from "./cableCar";
import { buildChocolateMuseum } from "./chocolateMuseum";
import { buildColoniusTower } from "./coloniusTower";
import { craneHouseModel } from "./craneHouse";
import { buildFairTower } from "./fairTower";
import { buildGondola } from "./gondola";
import { buildMainStationHall } from "./mainStationHall";
import { buildMusicalDome } from "./musicalDome";
import { buildTriangleTower } from "./triangleTower";
import { builderMesh, namedGroup } from "../mesh/atlasMeshes";

export default [
  cityModel("colonius", (_, level) => buildColoniusTower(level)),
  cityModel("triangle", (_, level) => buildTriangleTower(level)),
  cityModel("messeturm", (_, level) => buildFairTower(level)),
  cityModel("musicaldome", (_, level) => buildMusicalDome(level, { skala: 0.85 })),
  cityModel("hbf", (_, level) => buildMainStationHall(level, { laenge: 150, platzTiefe: 14 })),
  cityModel("schokomuseum", (_, level) => buildChocolateMuseum(level)),
  cityModel("seilbahn", (_, level) => cableCar(level, { laenge: 380, pylonAbstand: 80, gondeln: 10 })),
  cityModel("gondel", (_, level) => namedGroup("gondel", [builderMesh("gondel", buildGondola(level === "high"))]), {
    upM: 5,
  }),
  ...[0, 2].map((variant) => cityModel(`kranhaus-${variant}`, (_, level) => craneHouseModel(level, variant))),
];
