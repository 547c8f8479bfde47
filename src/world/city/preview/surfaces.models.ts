import { Mesh } from "three";
import { cityModel } from "../../../../tests/tools/cityModel";
import { FacadeCell } from "../atlas/facadeCells";
import { ModernCell } from "../atlas/modernCells";
import { AtlasMeshBuilder, modernCellSpec } from "../mesh/atlasMeshBuilder";
import { builderMesh, namedGroup } from "../mesh/atlasMeshes";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { FacetMeshBuilder } from "../mesh/facetMeshBuilder";
import { FacetModelAssembler } from "../mesh/facetModel";

const panelM = 3;
const levels = [""];

/** Place of a panel in a wall that is `across` panels wide. */
const placeOf = (i: number, across: number): [x: number, y: number] => [
  (i % across) * panelM * 1.05,
  Math.floor(i / across) * panelM * 1.05,
];

export default [
  cityModel(
    "facades",
    ({ kit }) => {
      const walls = new ColorMeshBuilder();
      for (const cell of Object.values(FacadeCell)) {
        const [x, y] = placeOf(cell, 10);
        walls.box(x, y, -0.3, x + panelM, y + panelM, 0, [0xd9b48a, 0xb9635a, 0xdad6c8][cell % 3], {
          uv: { cell, su: panelM, sv: panelM, y0: y, seed: cell },
        });
      }
      return Object.assign(new Mesh(walls.toGeometry(true), kit.facade), { castShadow: true, receiveShadow: true });
    },
    { levels },
  ),
  cityModel(
    "skins",
    () => {
      const walls = new AtlasMeshBuilder();
      for (const cell of Object.values(ModernCell)) {
        const [x, y] = placeOf(cell, 6);
        walls.box(x, y, -0.3, x + panelM, y + panelM, 0, 0xd8d4cc, modernCellSpec(cell, panelM, panelM, [x, y, 0]));
      }
      return namedGroup("skins", [builderMesh("skins", walls)]);
    },
    { levels },
  ),
  cityModel(
    "lock-fence",
    ({ kit }) => {
      const fence = new FacetMeshBuilder();
      fence.flaeche(
        [
          [0, 0, 0],
          [12, 0, 0],
          [12, 2, 0],
          [0, 2, 0],
        ],
        0xffffff,
        [
          [0, 1],
          [3, 1],
          [3, 0],
          [0, 0],
        ],
      );
      const model = new FacetModelAssembler("zaun");
      model.netz("zaun", fence, kit.rhein.zaun, { uv: true });
      return model.fertig();
    },
    { levels },
  ),
];
