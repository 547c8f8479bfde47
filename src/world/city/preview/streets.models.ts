import { Group, type Material, Mesh, type Object3D } from "three";
import { cityModel } from "../../../../tests/tools/cityModel";
import { seededRandom } from "../../../core/random";
import type { CityBlock } from "../../records";
import { buildStreetFront } from "../houses/streetFront";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { clothesTint, placedInstances, white } from "../placements";
import { addFlagMast, flagTopM } from "../street/props/flag";
import {
  addAdvertisingColumn,
  addBench,
  addBikeRack,
  addBollard,
  addLitterBin,
  addPlanter,
  addTrafficLight,
} from "../street/props/furniture";
import { addAwning, addBeerTableSet, addKiosk, addServingHut, addUmbrella } from "../street/props/tables";
import { addTramStop } from "../street/props/tramStop";

const levels = [""];
const shown = <T extends Object3D>(object: T): T => Object.assign(object, { castShadow: true, receiveShadow: true });
const meshOf = (builder: ColorMeshBuilder, material: Material): Object3D =>
  shown(new Mesh(builder.toGeometry(true), material));

/** Blocks of one kind in a row, as one sees them from the road. */
const street = (style: CityBlock["style"], size: Pick<CityBlock, "w" | "d" | "h">, count: number) =>
  cityModel(
    `houses-${style}`,
    ({ kit }) => {
      const [main, glass, walk, detail] = Array.from({ length: 4 }, () => new ColorMeshBuilder(kit.isPlain));
      for (let i = 0; i < count; i++) {
        const block = {
          x: i * size.w,
          z: 0,
          ax: 1,
          az: 0,
          side: 1,
          off: 12 + size.d / 2,
          style,
          at: 400 + i * size.w,
          pick: (0.17 * i) % 1,
          ...size,
        } as const;
        buildStreetFront({ main, glass, walk, detail }, block, 0, () => 0, 5.7);
      }
      return new Group().add(
        meshOf(main, kit.facade),
        meshOf(glass, kit.glass),
        meshOf(walk, kit.ground),
        meshOf(detail, kit.facade),
      );
    },
    { levels, turn: 180 },
  );

/** Things side by side, each with the width that it takes. */
const row = (
  name: string,
  things: readonly [widthM: number, add: (to: ColorMeshBuilder, random: () => number) => void][],
) =>
  cityModel(
    `street-${name}`,
    ({ kit }) => {
      const to = new ColorMeshBuilder(kit.isPlain);
      const random = seededRandom(5);
      let x = 0;
      for (const [widthM, add] of things) {
        add(to.frame(x + widthM / 2, 0, 0, Math.PI), random);
        x += widthM;
      }
      return meshOf(to, kit.facade);
    },
    { levels },
  );

const instances = cityModel(
  "street-instances",
  ({ kit }) => {
    const one = (shape: "lamp" | "oldLamp" | "nearTree" | "treeFar", x: number) =>
      shown(placedInstances(kit[shape], kit.plain, [{ x, y: 0, z: 0, yaw: 0, s: 1, c: 0 }], shape, white));
    const people = (["person", "coat", "sitter"] as const).map((shape, i) =>
      shown(
        placedInstances(
          kit[shape],
          kit.tint,
          [0, 1, 2].map((k) => ({
            x: 2 + 3 * i + k,
            y: 0,
            z: 0,
            yaw: 0.3 * k,
            s: 1,
            c: [0xc0392b, 0x2e86c1, 0xf4d03f][k],
          })),
          shape,
          clothesTint,
        ),
      ),
    );
    const mast = new ColorMeshBuilder();
    addFlagMast(mast.frame(12, 0, 0));
    const flag = placedInstances(
      kit.flag,
      kit.flagMat,
      [{ x: 12, y: flagTopM, z: 0, yaw: 0, s: 1, c: 0 }],
      "flag",
      white,
    );
    return new Group().add(
      ...people,
      meshOf(mast, kit.facade),
      flag,
      one("lamp", -1),
      one("oldLamp", 0.5),
      one("nearTree", 20),
      one("treeFar", 29),
    );
  },
  { levels },
);

export default [
  street("altstadt", { w: 8, d: 12, h: 15 }, 6),
  street("block", { w: 52, d: 13, h: 17 }, 1),
  street("office", { w: 48, d: 18, h: 30 }, 1),
  row("furniture", [
    [2.4, addBench],
    [1, (to) => addBollard(to, 0, 0)],
    [1, (to) => addLitterBin(to, 0, 0)],
    [2, (to, random) => addPlanter(to, 0, 0, random)],
    [5.5, (to, random) => addBikeRack(to, 5, random)],
    [1.5, addTrafficLight],
    [2, (to) => addAdvertisingColumn(to, 0, 0, 0, [0xc0392b, 0x2e86c1, 0xf4d03f])],
  ]),
  row("stalls", [
    [3.6, addBeerTableSet],
    [3.6, (to) => addUmbrella(to, 0, 0, 0xc23b2e)],
    [4, (to) => addAwning(to, -1.5, 1.5, 2.8, 0, 1.2, 0x2f6e4a)],
    [5, addServingHut],
    [6, addKiosk],
    [13, (to) => addTramStop(to, 12, 0.3)],
  ]),
  instances,
  cityModel("tram", ({ kit }) => shown(new Mesh(kit.tram, kit.plain)), { levels }),
];
