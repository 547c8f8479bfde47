import { cityModel } from "../../../../../tests/tools/cityModel";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { FacetModelAssembler, yawMatrix } from "../../mesh/facetModel";
import { westPortal } from "../../sites/railway";
import { buildPortalBlock } from "./buildPortalBlock";
import { buildTrainCar } from "./buildTrainCar";
import { carPitchM, trainKinds } from "./trainTimetable";

export default [
  ...trainKinds.map((kind, i) =>
    cityModel(`train-${i}`, ({ kit }, level) => {
      const model = new FacetModelAssembler("zug");
      const car = (isHead: boolean) => buildTrainCar(kind, isHead, level === "high");
      for (const [isHead, x, yaw] of [
        [true, carPitchM, 0],
        [false, 0, 0],
        [true, -carPitchM, Math.PI],
      ] as const) {
        model.netz("wagen", car(isHead), kit.zug, { uv: true })!.applyMatrix4(yawMatrix(x, 0, 0, yaw));
      }
      return model.fertig();
    }),
  ),
  cityModel(
    "portal",
    ({ kit }) => {
      const [stone, ribs, glass] = [new FacetMeshBuilder().saat(11), new FacetMeshBuilder(), new FacetMeshBuilder()];
      stone.streuung = 0.07;
      buildPortalBlock(
        { stone, ribs, glass },
        { ...westPortal, base: -1.5, top: 9, colour: 0x9a8c78, mouth: 0x121314 },
      );
      const model = new FacetModelAssembler("portal");
      model.netz("stein", stone, kit.rhein.stein);
      model.netz("stahl", ribs, kit.rhein.stahl);
      model.netz("glas", glass, kit.rhein.glas);
      return model.fertig();
    },
    { levels: [""], turn: 90 },
  ),
];
