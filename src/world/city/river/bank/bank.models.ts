import { cityModel } from "../../../../../tests/tools/cityModel";
import { FacetModelAssembler, yawMatrix } from "../../mesh/facetModel";
import { bankLampGeometry, benchGeometry, bollardGeometry } from "./bankFurniture";
import { buildBankPromenade } from "./buildBankPromenade";

export default [
  cityModel("promenade", ({ kit }, detail) =>
    buildBankPromenade(
      [
        { x: -40, z: 0 },
        { x: 40, z: 0 },
      ],
      { detail, mats: kit.rhein, wasserSeite: 1, oben: 5.5, wasser: 0 },
    ),
  ),
  cityModel("promenade-furniture", ({ kit }, level) => {
    const model = new FacetModelAssembler("furniture");
    [bankLampGeometry(level === "high"), benchGeometry(), bollardGeometry()].forEach((builder, i) =>
      model.instanzen("", builder, kit.rhein.matt, [yawMatrix(2 * i, 0, 0)]),
    );
    return model.fertig();
  }),
];
