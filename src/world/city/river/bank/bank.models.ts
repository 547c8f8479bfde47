import { cityModel } from "../../../../../tests/tools/cityModel";
import { FacetModelAssembler, yawMatrix } from "../../mesh/facetModel";
import { bankLampGeometry, benchGeometry, bollardGeometry } from "./bankFurniture";
import { buildBankPromenade } from "./buildBankPromenade";
import { planeTreeGeometry } from "./planeTree";

export default [
  cityModel("promenade", ({ kit }, detail) =>
    buildBankPromenade([{ x: -40, z: 0 }, { x: 40, z: 0 }], { detail, mats: kit.rhein, wasserSeite: 1, oben: 5.5, wasser: 0 })),
  cityModel("platane", ({ kit }, level) => {
    const isDetailed = level === "high";
    const model = new FacetModelAssembler("platane");
    [planeTreeGeometry(isDetailed), bankLampGeometry(isDetailed), benchGeometry(), bollardGeometry()]
      .forEach((builder, i) => model.instanzen("", builder, kit.rhein.matt, [yawMatrix([0, 5, 7, 9][i], 0, 0)]));
    return model.fertig();
  }),
];
