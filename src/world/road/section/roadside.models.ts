import { type BufferGeometry, Group, type Material, Mesh, MeshStandardMaterial } from "three";
import type { Model } from "../../../../tests/tools/models";
import { createRoadKit, type RoadKit } from "../roadKit";
import { RoutePath } from "../../routes/routePath";
import { villageWall } from "./profiles";
import { startArchParts } from "./startArch";
import { stoneWall } from "./stoneWall";

type Part = readonly [shape: BufferGeometry, material: Material, castShadow?: boolean];

const model = (name: string, parts: (kit: RoadKit) => readonly Part[]): Model => ({
  name,
  build({ textures }) {
    const ground = new MeshStandardMaterial();
    const kit = createRoadKit(textures, ground);
    const made = parts(kit);
    const group = new Group().add(
      ...made.map(([shape, material, castShadow = true]) =>
        Object.assign(new Mesh(shape, material), { castShadow, receiveShadow: true }),
      ),
    );
    return {
      group,
      dispose: () => {
        for (const thing of [kit, ground, ...made.map(([shape]) => shape)]) thing.dispose();
      },
    };
  },
});

const road = new RoutePath({
  id: "straight",
  loop: false,
  path: { type: "turtle", start: [0, 0], heading: 0, steps: [{ len: 20 }] },
  elevation: [
    [0, 0],
    [1, 0],
  ],
});

export default [
  model("start-arch", startArchParts),
  model("sign-fork", ({ forkSign, vcol }) => [[forkSign[0], vcol]]),
  model("sign-crossing", ({ crossSign, vcol }) => [[crossSign[2], vcol]]),
  model("sign-bend", ({ warn, vcol }) => [[warn, vcol]]),
  model("sign-chevron", ({ chevron, vcol }) => [[chevron, vcol]]),
  model("delineator", ({ delineator, reflector, vcol, reflect }) => [
    [delineator, vcol],
    [reflector, reflect],
  ]),
  model("village-wall", ({ stoneMat }) => [[stoneWall(road, 2, 8, villageWall, { x: 5, z: 7.4, uvM: 0 }), stoneMat]]),
  model("km-stone", ({ kmStone, vcol }) => [[kmStone, vcol]]),
];
